#pragma once
// The venues that the user has decided to approach: they are saved from the research, typed in, and corrected by hand.
// Its state holds the keys of those that are being saved. Who deletes one, or shows a refusal, finds it in
// venues/widgets/venue_actions.h.
#include "core/async/task.h"
#include "features/tours/domain/tour.h"
#include "features/tours/providers/tour_outcome.h"
#include "features/venues/domain/venue_texts.h"

class SavedVenuesNotifier : public Notifier<QStringList> {
public:
    SavedVenuesNotifier(Ref &ref, QString tourId);

    // Refused when the venue is reported as closed for good. Its free dates are looked up afterwards.
    Task<TourOutcome> saveVenue(Shared<Venue> venue);
    Task<TourOutcome> addManualVenue(Shared<Venue> venue);

    Task<TourOutcome> updateVenueContact(QString key, VenueContactTexts texts); // of a saved venue
    Task<TourOutcome> updateVenueDetails(QString key, VenueDetailTexts texts);  // of any that the tour knows

private:
    Task<TourOutcome> store(Shared<Venue> venue);
    Shared<Venue> known(const QString &key);

    const QString tourId;
};

inline constexpr NotifierFamily<SavedVenuesNotifier> savedVenuesProvider; // by tour id
