#include "features/invoices/domain/client_fee.h"

#include "core/utils/formatters.h"
#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/venue_names.h"

namespace {

ItineraryDays nightsAt(const Recipient &venue, const Tour &tour) {
    ItineraryDays nights = itineraryOf(tour);
    nights.removeIf(
        [&venue](const auto &day) { return !isShow(*day) || !isSameVenue(*day, venue.name, venue.address); });
    stableSort(nights, [](const auto &a, const auto &b) { return b->date.isAfter(a->date); });
    return nights;
}

// An invoice adds the tax to its lines, so a fee that has it in it stands there without.
std::optional<double> netPrice(const ItineraryItem &show) {
    if (show.agreedPrice.value_or(0) <= 0) return std::nullopt;
    return show.isTaxInclusive ? *show.agreedPrice / (1 + show.taxes.value_or(0) / 100) : *show.agreedPrice;
}

InvoiceItem lineFor(const ItineraryItem &night, bool isOnly) {
    const QString text = night.pricingDescription.value_or(QString());
    const QString usual = isOnly ? "Performance Fee" : usualFeeText(night.date);
    return {.description = text.trimmed().isEmpty() ? usual : text, .quantity = 1, .unitPrice = netPrice(night)};
}

bool hasInvoice(const Recipient &client, const Tour &tour) {
    const Invoice next{
        .toName = client.name, .toAddress = client.address, .clientId = client.id, .clientType = client.type};
    return std::ranges::any_of(tour.invoices, [&next](const auto &each) { return haveSameClient(*each, next); });
}

FeeDoubt doubtAbout(const ClientFee &fee) {
    if (!fee.isPriced()) return FeeDoubt::NoPrice;
    const bool areAllPriced =
        std::ranges::all_of(fee.items, [](const auto &item) { return item->unitPrice.has_value(); });
    if (!areAllPriced) return FeeDoubt::NightWithoutPrice;
    return fee.taxRates.isEmpty() ? FeeDoubt::None : FeeDoubt::TaxRates;
}

} // namespace

bool ClientFee::isPriced() const {
    return std::ranges::any_of(items, [](const auto &item) { return item->unitPrice.has_value(); });
}

ClientFee feeOf(const Recipient &client, const Tour &tour) {
    const bool isVenue = client.type == "venue";
    const ItineraryDays nights = isVenue ? nightsAt(client, tour) : ItineraryDays();
    ClientFee fee;
    QStringList taxRates;
    for (const auto &night : nights) {
        fee.items << shared(lineFor(*night, nights.size() == 1));
        if (!fee.items.last()->unitPrice && nights.size() > 1) continue;
        fee.taxRate = night->taxes;
        taxRates << QString::number(night->taxes.value_or(0), 'f', QLocale::FloatingPointShortest);
    }
    taxRates.removeDuplicates();
    if (taxRates.size() > 1) {
        fee.taxRate.reset();
        fee.taxRates = taxRates.join(" or ");
    }
    if (nights.isEmpty())
        fee.items << shared(InvoiceItem{.description = isVenue ? "Performance Fee" : QString(), .quantity = 1});
    fee.doubt = !client.isManual() && hasInvoice(client, tour) ? FeeDoubt::BilledBefore : doubtAbout(fee);
    return fee;
}

QString tellDoubt(FeeDoubt doubt, const QStringList &clients) {
    const QString names = inOneLine(clients);
    switch (doubt) {
    case FeeDoubt::BilledBefore:
        return names + (clients.size() == 1 ? " already has" : " already have") + " an invoice in this tour.";
    case FeeDoubt::NoPrice:
        return "No price is known for " + names + '.';
    case FeeDoubt::NightWithoutPrice:
        return "Not every night at " + names + " has a price.";
    case FeeDoubt::TaxRates:
        return "The nights at " + names + " have different tax rates.";
    case FeeDoubt::None:
        break;
    }
    return {};
}
