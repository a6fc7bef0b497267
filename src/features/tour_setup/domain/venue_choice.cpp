#include "features/tour_setup/domain/venue_choice.h"

#include "features/tour_setup/domain/wizard_places.h"
#include "features/tour_setup/domain/wizard_steps.h"
#include "features/venues/domain/venue_facts.h"

#include <QRegularExpression>

namespace {

template<class Test> VenueRefs keptBy(VenueRefs venues, Test suits) {
    venues.removeIf([&suits](const Shared<Venue> &venue) { return !suits(*venue); });
    return venues;
}

} // namespace

VenueRefs filterByCountry(VenueRefs venues, const WizardTourData &data) {
    const ChosenPlaces places(data.locations);
    return keptBy(std::move(venues), [&](const Venue &venue) { return places.hold(venue.location); });
}

VenueRefs filterByVenueType(VenueRefs venues, const WizardTourData &data) {
    return keptBy(std::move(venues),
                  [&](const Venue &venue) { return isOfType(venue, data.venueTypes, data.includeUnknownVenueTypes); });
}

VenueRefs filterByCapacity(VenueRefs venues, const WizardTourData &data) {
    const Unknown unknown = data.includeUnknownCapacity ? Unknown::Pass : Unknown::Fail;
    return keptBy(std::move(venues), [&](const Venue &venue) { return isOfSize(venue, data.venueSizes, unknown); });
}

int calculateRequiredShows(const WizardTourData &data) {
    constexpr int whenUnknown = 5;
    const TourDates &dates = data.dates;
    if (dates.mode != DateSelectionMode::Range) return std::max(1, int(dates.selected.size()));
    if (!dates.start || !dates.end || dates.end->date() < dates.start->date()) return whenUnknown;
    const int days = totalTourDays(dates);
    const int nights = data.consecutiveNights >= noNightLimit ? days : data.consecutiveNights;
    const int block = std::max(1, nights + data.restDays);
    return std::max(1, nights * (days / block) + std::min(nights, days % block));
}

bool hasUsableEmail(const Venue &venue) {
    static const QRegularExpression address(
        QRegularExpression::anchoredPattern(R"([A-Za-z0-9._%+-]+@[A-Za-z0-9.-]+\.[A-Za-z]{2,})"));
    return venue.contactEmail && address.match(venue.contactEmail->trimmed()).hasMatch();
}

bool needsContactEnrichment(const Venue &venue) {
    const auto isBlank = [](const std::optional<QString> &text) {
        return text.value_or(QString()).trimmed().isEmpty();
    };
    return !hasUsableEmail(venue) || isBlank(venue.contactFirstName) || isBlank(venue.contactPhone) ||
           isBlank(venue.website);
}
