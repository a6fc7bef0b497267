#pragma once
// What users change of an itinerary. A confirmed show and its venue always go together: the venue has one schedule, a
// confirmed night is none of its free dates, and a show that moves takes both along.
//
//     (void)scope.notifier(tourProvider(id)).change([day](Tour tour) { return withShowConfirmed(tour, day, true); });
//
// Days are known by their number, venues by their key. What isn't there any more changes nothing.
#include "features/tours/domain/itinerary_days.h"

// The plan in use with these days, and the venues of all shows that are confirmed or no longer confirmed with it.
Tour withItinerary(Tour tour, ItineraryDays days);

// The days exchange their dates and places; no other one gets another date. Journeys lead to where the shows are now.
Tour withDaysExchanged(Tour tour, qint64 day, qint64 other);
Tour withExchangeTakenBack(Tour tour, qint64 day, qint64 other, const ItineraryDays &former);
bool movesConfirmedShow(const ItineraryDays &days, qint64 day, qint64 other); // the user is asked first

// A show needs a saved venue to be confirmed.
Tour withShowConfirmed(Tour tour, qint64 day, bool confirmed);
Tour withAllShowsConfirmed(Tour tour, bool confirmed);
ItineraryDays showsWithoutVenue(const Tour &tour); // that can't be confirmed

// A day of another activity than a show loses its venue, place, summary and fee. It is no longer confirmed.
Tour withActivity(Tour tour, qint64 day, const QString &activity);

// The day is an open show at this venue, without the texts of what was there before. A fee and a public description
// stay with their venue.
struct PlannedVenue {
    QString name, location, summary;
};
Tour withVenueOnDay(Tour tour, qint64 day, const PlannedVenue &venue);
void putVenue(ItineraryItem &day, const PlannedVenue &venue); // the same for whoever changes many days at once

// The entry that a user saw on a date, where others may stand beside it. None when the date holds something else by now.
Shared<ItineraryItem> dayAsSeen(const ItineraryDays &days, const ItineraryItem &seen);

// These functions take back a change that found the tour as it was before and left it as it was after. What others have
// changed again stays.
Tour withDayBack(Tour tour, qint64 day, const Tour &before, const Tour &after); // and the schedule of its show
Tour withConfirmationsBack(Tour tour, const Tour &before, const Tour &after);
Tour withContactsBack(Tour tour, const Tour &before, const Tour &after);

Tour withDayNote(Tour tour, qint64 day, const QString &note);
Tour withPublicDescription(Tour tour, qint64 day, const QString &text);

struct ShowPrice { // what is missing stays as it is
    std::optional<double> price;
    std::optional<double> taxes; // per cent
    bool isTaxInclusive = false;
    std::optional<QString> description;
    bool operator==(const ShowPrice &) const = default;
};
Tour withShowPrice(Tour tour, qint64 day, const ShowPrice &price);
Tour withPriceOfAllShows(Tour tour, const ShowPrice &price);

// A saved venue, changed. A schedule that this gives it confirms the day of its date.
Tour withVenueChange(Tour tour, const QString &venueKey, const std::function<void(Venue &)> &change);
Tour withVenueRemoved(Tour tour, const QString &venueKey); // its shows are no longer confirmed
Tour withContacted(Tour tour, const QString &venueKey, bool contacted);
Tour withAllContacted(Tour tour, bool contacted); // the saved venues of all shows
// Gives a venue the free dates that were looked up, but for its confirmed nights and those that the user has declined.
Tour withFreeDates(Tour tour, const QString &venueKey, const QList<QDate> &dates);
Tour withDatesMarked(Tour tour, const QString &venueKey, const QList<QDate> &before, const QList<QDate> &now);
Tour withoutVenueShow(Tour tour, const QString &venueKey); // un-confirms the night that its schedule is for
