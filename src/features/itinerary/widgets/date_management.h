#pragma once
// The dates of one saved venue: those on which it is free, to be marked, or the date of its confirmed show.
//     card->addWidget(new DateManagementWidget(scope, tourId, venue->key()));
#include "core/state/scope.h"
#include "features/tours/domain/tour.h"

#include <QWidget>

class AvailableDatesCalendar;
class Button;
class TextLabel;

class DateManagementWidget : public QWidget {
public:
    DateManagementWidget(Scope &scope, QString tourId, QString venueKey, QWidget *parent = nullptr);

private:
    QWidget *makeConfirmed();
    void showTour(const Tour &tour);

    Scope &scope;
    const QString tourId, venueKey;
    AvailableDatesCalendar *const calendar;
    TextLabel *const date; // of the confirmed show
    Button *const unconfirm;
    QWidget *const confirmed;
};
