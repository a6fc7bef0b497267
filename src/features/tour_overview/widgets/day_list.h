#pragma once
// The days of a tour to look at. A click on one tells more of it.
#include "core/state/scope.h"
#include "features/tours/domain/itinerary_days.h"

#include <QWidget>

class LazyRows;

class DayList : public QWidget {
    Q_OBJECT
public:
    explicit DayList(Scope &scope, QWidget *parent = nullptr);
    void setDays(const ItineraryDays &days);

Q_SIGNALS:
    void opened(int position); // in the itinerary

private:
    QWidget *makeRow(int position);
    Scope &scope;
    ItineraryDays days;
    LazyRows *const rows;
};
