#include "features/tours/domain/itinerary.h"

#include "core/values/creation_time.h"
#include "core/values/fields.h"

namespace {

const Fields<ItineraryItem> item{
    {"day", &ItineraryItem::day, as::wholeNumber},
    {"date", &ItineraryItem::date, as::strictDate},
    {"activity", &ItineraryItem::activity, as::strictText},
    {"venueName", &ItineraryItem::venueName, as::strictText},
    {"locationName", &ItineraryItem::locationName, as::strictText},
    {{"summary", "details"}, &ItineraryItem::summary, as::strictText},
    {"confirmed", &ItineraryItem::confirmed, as::strictFlag},
    {"notes", &ItineraryItem::notes, as::strictText},
    {"agreedPrice", &ItineraryItem::agreedPrice, as::number},
    {"taxes", &ItineraryItem::taxes, as::number},
    {"isTaxInclusive", &ItineraryItem::isTaxInclusive, as::strictFlag},
    {"pricingDescription", &ItineraryItem::pricingDescription, as::strictText},
    {"publicDescription", &ItineraryItem::publicDescription, as::strictText},
};

const Fields<TourPlan> plan{
    {"rationale", &TourPlan::rationale, as::strictText},
    {"itinerary", &TourPlan::itinerary, as::strictRecords<ItineraryItem>},
    {"createdAt", &TourPlan::createdAt, createdAtIn},
};

} // namespace

ItineraryItem ItineraryItem::fromMap(const Json &map) { return item.read(map); }
JsonObject ItineraryItem::toMap() const { return item.write(*this); }

TourPlan TourPlan::fromMap(const Json &map) { return plan.read(map); }
JsonObject TourPlan::toMap() const { return plan.write(*this); }

Shared<TourPlan> currentPlan(const QList<Shared<TourPlan>> &plans) { return plans.isEmpty() ? nullptr : plans.last(); }
