#pragma once
// An earlier itinerary of a tour. A click puts it into use again.
//     new ArchivedPlanCard(*plan, format, [=] { (void)itinerary.setActiveTourPlan(position); })
#include "core/utils/date_format.h"
#include "core/widgets/card.h"
#include "features/tours/domain/itinerary.h"

class AppTapArea;
class Button;

class ArchivedPlanCard : public Card {
public:
    ArchivedPlanCard(const TourPlan &plan, const DateFormat &format, std::function<void()> use,
                     QWidget *parent = nullptr);
    void setReadOnly(bool on);
    void setDownload(std::function<void()> download); // as PDF; until it is given, the button says that it can't

private:
    AppTapArea *area;
    Button *const pdf;
};
