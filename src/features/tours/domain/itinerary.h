#pragma once
// A tour's itinerary is a list of plans, each a schedule day by day.
#include "core/values/date_time.h"
#include "core/values/records.h"

// Activities; a plan may hold others.
inline constexpr QLatin1String showDay("Show Day"), travelDay("Travel Day"), dayOff("Day Off"), promoDay("Promo Day");

struct ItineraryItem {
    qint64 day = 0; // in the plan, from 1
    DateTime date = DateTime::now();
    QString activity;
    QString venueName;
    QString locationName;
    QString summary;
    bool confirmed = false;
    std::optional<QString> notes;
    std::optional<double> agreedPrice;
    std::optional<double> taxes; // per cent
    bool isTaxInclusive = false;
    std::optional<QString> pricingDescription; // as a line of an invoice
    std::optional<QString> publicDescription;
    JsonObject others;

    static ItineraryItem fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ItineraryItem &) const = default;
};

struct TourPlan {
    QString rationale;
    QList<Shared<ItineraryItem>> itinerary;
    DateTime createdAt = DateTime::now();
    JsonObject others;

    static TourPlan fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const TourPlan &) const = default;
};

// The plan in use is the last of a tour's list, whenever it was made; nothing when there is none.
Shared<TourPlan> currentPlan(const QList<Shared<TourPlan>> &plans);
