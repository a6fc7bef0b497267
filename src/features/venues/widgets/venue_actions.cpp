#include "features/venues/widgets/venue_actions.h"

#include "features/inquiries/widgets/venue_of_day.h"
#include "features/itinerary/providers/venue_dates_notifier.h"
#include "features/itinerary/widgets/itinerary_actions.h"
#include "features/mail/domain/booking_text.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/venues/providers/saved_venues_notifier.h"
#include "features/venues/providers/venue_lookups_notifier.h"

#include <QPointer>

namespace {

Task<> tellFailure(QPointer<QWidget> screen, Task<QString> lookup) {
    const QString problem = co_await lookup;
    if (!problem.isEmpty()) ToastHelper::showErrorToast(screen, problem);
}

// What research found stays a candidate that can be saved again.
Tour withoutVenue(Tour tour, const Shared<Venue> &venue) {
    tour = withVenueRemoved(std::move(tour), venue->key());
    if (venue->venueId.startsWith("manual_") || venue->venueId.startsWith("imported_")) return tour;
    Venue candidate = *venue;
    candidate.confirmedSchedule = nullptr;
    return withDiscoveredVenues(std::move(tour), {shared(std::move(candidate))});
}

// As it was saved, with the show that it was confirmed for.
Tour withVenueBack(Tour tour, const Shared<Venue> &venue) {
    const auto isBack = [key = venue->key()](const auto &saved) { return saved->key() == key; };
    if (std::ranges::any_of(tour.savedVenues, isBack)) return tour; // somebody has saved it again and worked on it
    Venue open = *venue;
    open.confirmedSchedule = nullptr;
    tour = withSavedVenues(std::move(tour), {shared(std::move(open))});
    return withVenueChange(std::move(tour), venue->key(),
                           [&venue](Venue &saved) { saved.confirmedSchedule = venue->confirmedSchedule; });
}

} // namespace

Task<bool> saveVenue(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue) {
    return tellProblem(screen, scope.notifier(savedVenuesProvider(tourId)).saveVenue(std::move(venue)));
}

Task<bool> deleteVenue(Scope &scope, QWidget *context, QString tourId, QString venueKey) {
    const QPointer<QWidget> screen = context;
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) co_return false;
    const auto venue = std::ranges::find(tour->savedVenues, venueKey, [](const auto &saved) { return saved->key(); });
    if (venue == tour->savedVenues.end()) co_return false;
    const auto removal = [removed = *venue](Tour tour) { return withoutVenue(std::move(tour), removed); };
    if (!co_await changeShows(scope, screen, tourId, removal)) co_return false;
    const auto takeBack = [&scope, tourId, removed = *venue] {
        (void)tellProblem(nullptr, scope.notifier(tourProvider(tourId)).change([removed](Tour tour) {
            return withVenueBack(std::move(tour), removed);
        }));
    };
    showSnackBar({.text = (*venue)->venueName + " is no longer saved.",
                  .action = "Undo",
                  .onAction = takeBack,
                  .context = screen});
    co_return true;
}

Task<> emailVenue(Scope &scope, QWidget *context, QString tourId, Shared<Venue> venue) {
    const QPointer<QWidget> screen = context;
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour || !venue->hasValidEmail()) co_return;
    const QString body = bookingText(bookingTemplate(*tour, scope.read(settingsProvider).data),
                                     {.contactName = venue->contactFirstName, .venueName = venue->venueName}, *tour,
                                     scope.read(dateFormatProvider));
    const EmailDraft draft{
        .recipient = *venue->contactEmail, .subject = "Booking Inquiry: " + tour->artist, .body = body};
    if (co_await writeToVenue(scope, screen, tourId, venue, draft))
        showSnackBar({.text = "Email has been sent successfully!", .background = successColor, .context = screen});
}

Task<> lookUpLocation(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue) {
    return tellFailure(screen, scope.notifier(venueLookupsProvider(tourId)).fetchLocationForVenue(std::move(venue)));
}

Task<> lookUpCapacity(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue) {
    return tellFailure(screen, scope.notifier(venueLookupsProvider(tourId)).fetchCapacityForVenue(std::move(venue)));
}

Task<> lookUpContact(Scope &scope, QWidget *screen, QString tourId, Shared<Venue> venue) {
    return tellFailure(screen, scope.notifier(venueLookupsProvider(tourId)).fetchContact(std::move(venue)));
}

Task<> lookUpFreeDates(Scope &scope, QWidget *context, QString tourId, Shared<Venue> venue) {
    const QPointer<QWidget> screen = context;
    showSnackBar({.text = "Fetching availability for this venue... This may take a moment.", .context = screen});
    const FreeDates found = co_await scope.notifier(venueDatesProvider(tourId)).fetchAndSetAvailableDates(venue);
    const QString message = found.message.isEmpty() && found.dates ? "Available dates updated!" : found.message;
    if (!message.isEmpty()) showSnackBar({.text = message, .context = screen});
}
