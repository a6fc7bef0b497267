#pragma once
// The days of the itinerary in use, one below the other, each with what can be done with it. Rows are built as they come
// into sight; the list is as high as all of them and scrolls with its page.
//     page->addWidget(new ItineraryList(scope, tourId, {.inquire = ..., .openMessages = ...}));
#include "core/state/scope.h"
#include "core/utils/date_format.h"
#include "features/itinerary/domain/day_row.h"
#include "features/itinerary/widgets/day_screens.h"

#include <QWidget>

class DayCard;
class RowDrag;
class LazyRows;

class ItineraryList : public QWidget {
public:
    ItineraryList(Scope &scope, QString tourId, DayScreens screens, QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void showTour(const Shared<Tour> &tour);
    DayCard *makeCard(int place);
    DayCard *cardOf(std::optional<qint64> day) const; // none while it isn't built
    int placeOf(qint64 day) const;
    void aimAt(int place);

    Scope &scope;
    const QString tourId;
    const DayScreens screens;
    QList<DayRow> days;
    DateFormat format;
    TourRights rights;
    LazyRows *const rows;
    RowDrag *const drag;
    QList<qint64> marked;
};
