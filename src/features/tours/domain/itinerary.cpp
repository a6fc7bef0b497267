#include "features/tours/domain/itinerary.h"

#include "core/values/fields.h"

#include <QCryptographicHash>
#include <QtEndian>

namespace {

// Plans are told apart by the moment of their creation. An old one that doesn't say it gets one that follows from its
// content, so that it is the same each time and on every computer, and older than the others.
DateTime creationOf(const JsonObject &plan) {
    if (const auto told = as::date(plan[u"createdAt"])) return *told;
    const QByteArray hash = QCryptographicHash::hash(Json(plan).toUtf8(), QCryptographicHash::Sha1);
    constexpr quint64 year = 365ull * 24 * 3600 * 1000 * 1000;
    return DateTime(QDate(2000, 1, 1)) + std::chrono::microseconds(qFromBigEndian<quint64>(hash.constData()) % year);
}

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
    {"itinerary", &TourPlan::itinerary, as::listOf<as::record<ItineraryItem>>},
    {"createdAt", &TourPlan::createdAt, creationOf},
};

} // namespace

ItineraryItem ItineraryItem::fromMap(const Json &map) { return item.read(map); }
JsonObject ItineraryItem::toMap() const { return item.write(*this); }

TourPlan TourPlan::fromMap(const Json &map) { return plan.read(map); }
JsonObject TourPlan::toMap() const { return plan.write(*this); }

Shared<TourPlan> currentPlan(const QList<Shared<TourPlan>> &plans) { return plans.isEmpty() ? nullptr : plans.last(); }
