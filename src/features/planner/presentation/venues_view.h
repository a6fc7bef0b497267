#pragma once
// The venues of a tour: the search for them, all that it found, and the shortlist. Its sections are built when it is
// first shown.
#include "core/state/scope.h"

#include <QWidget>

class VenueFinderSection;
class VenueListSection;

class VenuesView : public QWidget {
public:
    // findVenues: the user wants to see openVenues().
    VenuesView(Scope &scope, QString tourId, std::function<void()> findVenues, QWidget *parent = nullptr);
    QWidget *openVenues(); // those to choose from, or else the search for some; nothing until the view is shown

protected:
    void showEvent(QShowEvent *event) override;

private:
    Scope &scope;
    const QString tourId;
    const std::function<void()> findVenues;
    VenueFinderSection *finder = nullptr;
    VenueListSection *results = nullptr;
};
