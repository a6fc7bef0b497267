#include "features/workspace/domain/tour_heading.h"

#include "core/utils/text_direction.h"

bool isCompleted(const Tour &tour, QDate today) { return tour.endDate && tour.endDate->date() < today; }

TourHeading headingOf(const Tour &tour, QDate today, const DateFormat &monthAndYear) {
    TourHeading heading{.name = tour.name,
                        .artist = inLine(tour.artist) + " (" +
                                  formatTourDateRange(tour.startDate, tour.endDate, monthAndYear) + ")",
                        .isCompleted = isCompleted(tour, today)};
    if (!tour.artist.isEmpty()) heading.shortArtist = heading.artist;
    const auto add = [&heading](const char *role, const std::optional<QString> &name) {
        if (name && !name->isEmpty()) heading.people << role + *name;
    };
    add("Tour Manager: ", tour.tourManager);
    add("Booking Agent: ", tour.bookingAgent);
    return heading;
}

EditAccess editAccess(bool isOffline, bool isReadOnly) {
    if (isOffline) return {false, "Cannot edit when offline"};
    if (isReadOnly) return {false, "Cannot edit in read-only mode"};
    return {true, "Edit Tour Details"};
}
