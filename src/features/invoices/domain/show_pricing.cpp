#include "features/invoices/domain/show_pricing.h"

namespace {

PricedShow showOn(const ItineraryItem &day) { return {day.date.date(), day.venueName, day.locationName}; }

using Edit = std::function<void(ItineraryItem &show)>;

Tour withShow(Tour tour, const PricedShow &show, const Edit &edit) {
    const auto day = dayOf(tour, show);
    if (!day) return tour;
    ItineraryDays days = withDay(itineraryOf(tour), day->day, [&edit](ItineraryItem &show) {
        show.pricingDescription = feeText(show);
        edit(show);
    });
    return withItinerary(std::move(tour), std::move(days));
}

} // namespace

size_t qHash(const PricedShow &show, size_t seed) {
    return qHashMulti(seed, show.date, show.venueName, show.locationName);
}

PricedShows pricedShows(const Tour &tour) {
    PricedShows shows;
    QSet<PricedShow> known;
    for (const auto &day : itineraryOf(tour)) {
        const PricedShow show = showOn(*day);
        if (!isShow(*day) || known.contains(show)) continue;
        known << show;
        shows << show;
    }
    return shows;
}

Shared<ItineraryItem> dayOf(const Tour &tour, const PricedShow &show) {
    Shared<ItineraryItem> there;
    int count = 0;
    for (const auto &day : itineraryOf(tour)) {
        if (!isShow(*day) || day->venueName != show.venueName || day->locationName != show.locationName) continue;
        if (day->date.date() == show.date) return day;
        there = day;
        ++count;
    }
    return count == 1 && !show.venueName.isEmpty() ? there : nullptr;
}

double totalOf(const ShowPrice &price) {
    const double amount = price.price.value_or(0);
    return price.isTaxInclusive ? amount : amount + amount * price.taxes.value_or(0) / 100;
}

ShowPrice priceOf(const ItineraryItem &show) {
    return {.price = show.agreedPrice, .taxes = show.taxes, .isTaxInclusive = show.isTaxInclusive};
}

QString feeText(const ItineraryItem &show) {
    const QString text = show.pricingDescription.value_or(QString());
    return text.trimmed().isEmpty() ? usualFeeText(show.date) : text;
}

Tour withAmount(Tour tour, const PricedShow &show, std::optional<double> amount) {
    return withShow(std::move(tour), show, [amount](ItineraryItem &show) { show.agreedPrice = amount; });
}
Tour withTaxes(Tour tour, const PricedShow &show, std::optional<double> taxes) {
    return withShow(std::move(tour), show, [taxes](ItineraryItem &show) { show.taxes = taxes; });
}
Tour withTaxType(Tour tour, const PricedShow &show, bool isTaxInclusive) {
    return withShow(std::move(tour), show,
                    [isTaxInclusive](ItineraryItem &show) { show.isTaxInclusive = isTaxInclusive; });
}
Tour withFeeText(Tour tour, const PricedShow &show, const QString &text) {
    return withShow(std::move(tour), show, [&text](ItineraryItem &show) { show.pricingDescription = text; });
}

Tour withPastedPrice(Tour tour, const PricedShow &show, const ShowPrice &price) {
    const auto day = dayOf(tour, show);
    return day ? withShowPrice(std::move(tour), day->day, price) : tour;
}

ShowPrices pricesOf(const Tour &tour) {
    ShowPrices prices;
    for (const auto &day : itineraryOf(tour))
        if (isShow(*day)) prices.insert(showOn(*day), priceOf(*day));
    return prices;
}

Tour withPricesBack(Tour tour, const ShowPrices &before, const ShowPrices &after) {
    ItineraryDays days = itineraryOf(tour);
    for (auto &day : days) {
        const PricedShow show = showOn(*day);
        if (!isShow(*day) || !before.contains(show) || after.value(show) != priceOf(*day)) continue;
        ItineraryItem changed = *day;
        changed.agreedPrice = before[show].price;
        changed.taxes = before[show].taxes;
        changed.isTaxInclusive = before[show].isTaxInclusive;
        if (changed != *day) day = shared(std::move(changed));
    }
    return withItinerary(std::move(tour), std::move(days));
}
