#pragma once
// The route of a tour on a map, with what it comes to in a corner. Until the user moves it, the map keeps all places in
// sight that are found.
#include "core/widgets/map_view.h"
#include "features/tour_overview/domain/route_pins.h"

class RouteSummaryCard;

class TourMap : public MapView {
    Q_OBJECT
public:
    TourMap(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

Q_SIGNALS:
    void dayClicked(int position); // in the itinerary

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeProgress();
    void show();
    void leaveSummaryFree();

    Scope &scope;
    const QString tourId;
    RouteSummaryCard *const summary;
    QWidget *const progress;
    RoutePins pins;
};
