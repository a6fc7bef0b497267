#pragma once
// What others know of a tour's venues: their free dates from the gig sites, and their answers from the web service. Its
// state holds the keys of the venues that are being looked up.
//
//     const FreeDates found = co_await scope.notifier(venueDatesProvider(tourId)).fetchAndSetAvailableDates(venue);
//     if (!found.message.isEmpty()) showSnackBar({.text = found.message});
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/records.h"

struct Venue;

struct FreeDates {
    std::optional<QList<QDate>> dates; // none when nothing was looked up; the stored ones stay then
    QString message;                   // for a user who asked for them
};

class VenueDatesNotifier : public Notifier<QStringList> {
public:
    VenueDatesNotifier(Ref &ref, QString tourId);

    Task<FreeDates> fetchAndSetAvailableDates(Shared<Venue> venue); // a saved one

    // Whether a venue has answered since the last time; none when the web service can't be asked.
    Task<std::optional<bool>> fetchVenueUpdatesFromCloud();

private:
    Task<FreeDates> lookUp(Shared<Venue> venue);
    const QString tourId;
};

inline constexpr NotifierFamily<VenueDatesNotifier> venueDatesProvider; // by tour id
