#pragma once
// How many shows and days the itinerary has. Each figure opens a calendar of the months that it counts.
//     toolbar->addWidget(new TourStatisticsStrip(scope, tourId, [this](Shared<ItineraryItem> day) { prepare(day); }));
#include "core/state/scope.h"
#include "features/itinerary/domain/tour_statistics.h"

#include <QWidget>

class Button;

using OnDay = std::function<void(Shared<ItineraryItem> day)>;

class TourStatisticsStrip : public QWidget {
public:
    TourStatisticsStrip(Scope &scope, const QString &tourId, OnDay onDay, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    void showFigures(const ItineraryDays &days);
    Button *const shows, *const allDays;
};

// The months with these days in them; one that is chosen closes it and is handed on.
void showShowsBreakdownDialog(QWidget *context, const ItineraryDays &days, Breakdown breakdown, OnDay onDay);
