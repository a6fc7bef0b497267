#pragma once
// What a user can do with a public page of the web site: write its description, copy its link and the code that embeds
// it, and tell others of it.
//     makeSharePage(scope, {tourId, "tour", landingPage(site, tourId), noteText(publicDescriptionTitle)})
#include "features/tours/presentation/tour_text.h"

#include <QUrl>

struct SharedPage {
    QString tourId;
    QString kind; // what the page is about: "tour", "show"
    QUrl address;
    TourText description;
};
QWidget *makeSharePage(Scope &scope, const SharedPage &page);
