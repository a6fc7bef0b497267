#pragma once
// Says on every sheet which show it belongs to, and holds the sheet's own chips and actions.
#include "core/theme/icons.h"
#include "core/utils/date_format.h"
#include "core/values/records.h"
#include "core/widgets/card.h"

struct ItineraryItem;

struct ShowProductionHeaderSpec {
    QString title;
    AppIcon icon;
    Shared<ItineraryItem> showDay;
    QString artistName; // may be empty
    DateFormat dateFormat;
    std::function<void()> onBack = {}; // to the itinerary
    QList<QWidget *> chips = {};
    QWidget *actions = nullptr;
};

class ShowProductionHeader : public Card {
public:
    explicit ShowProductionHeader(const ShowProductionHeaderSpec &spec);
};
