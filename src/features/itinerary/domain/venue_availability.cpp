#include "features/itinerary/domain/venue_availability.h"

#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/venue.h"

QString availabilityProblem(const Tour &tour, QDate today) {
    if (!tour.startDate || !tour.endDate) return "Give the tour a first and a last day to look up free dates.";
    return tour.endDate->date() < today ? "Cannot fetch dates for a tour that has already ended." : QString();
}

bool hasNewAnswers(const Tour &before, const Tour &now) {
    QHash<QString, Shared<ShowSchedule>> known;
    for (const auto &venue : before.savedVenues) known.insert(venue->key(), venue->confirmedSchedule);
    return std::ranges::any_of(now.savedVenues, [&known](const auto &venue) {
        const auto &show = venue->confirmedSchedule, was = known.value(venue->key());
        return show && (!was || was->status != show->status || was->venueSubmission != show->venueSubmission);
    });
}
