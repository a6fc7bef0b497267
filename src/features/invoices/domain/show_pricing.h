#pragma once
// The fees of the shows in the plan in use, as the user types them:
//
//     co_await tour.change([show, text](Tour tour) { return withAmount(std::move(tour), show, numberIn(text)); });
#include "features/itinerary/domain/itinerary_changes.h"

// The show that a fee is typed for. It is found again when it has come to another day meanwhile.
struct PricedShow {
    QDate date;
    QString venueName, locationName;
    bool operator==(const PricedShow &) const = default;
};
size_t qHash(const PricedShow &show, size_t seed = 0);
using PricedShows = QList<PricedShow>;

PricedShows pricedShows(const Tour &tour); // each once, in their order
Shared<ItineraryItem> dayOf(const Tour &tour, const PricedShow &show);

double totalOf(const ShowPrice &price); // with tax
ShowPrice priceOf(const ItineraryItem &show);

// As the line of an invoice. "Performance Fee Mar 3" until the user writes another text; with the first change of the
// show's fee it is stored.
QString feeText(const ItineraryItem &show);

// What is empty is empty from then on.
Tour withAmount(Tour tour, const PricedShow &show, std::optional<double> amount);
Tour withTaxes(Tour tour, const PricedShow &show, std::optional<double> taxes);
Tour withTaxType(Tour tour, const PricedShow &show, bool isTaxInclusive);
Tour withFeeText(Tour tour, const PricedShow &show, const QString &text);

// What is missing in a copied price stays as it is.
Tour withPastedPrice(Tour tour, const PricedShow &show, const ShowPrice &price);

using ShowPrices = QHash<PricedShow, ShowPrice>;
ShowPrices pricesOf(const Tour &tour);
// Takes one change of them back. What was typed since stays.
Tour withPricesBack(Tour tour, const ShowPrices &before, const ShowPrices &after);
