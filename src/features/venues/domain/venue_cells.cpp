#include "features/venues/domain/venue_cells.h"

#include "features/venues/domain/venue_facts.h"

namespace {

VenueCell tickOf(const Venue &venue, const VenueMarks &marks) {
    const QString key = venue.key();
    if (marks.beingSaved.contains(key)) return {VenueCell::Busy, "Saving"};
    const bool isSaved = marks.saved.contains(key);
    const QString action = isSaved ? "Remove from tour" : "Save tour";
    return {.kind = VenueCell::Tick, .text = action, .toolTip = action, .isTicked = isSaved};
}

VenueCell coordinatesOf(const Venue &venue, const VenueMarks &marks) {
    if (marks.beingPlaced.contains(venue.key())) return {VenueCell::Busy, "Looking for the place"};
    if (!lacksPlace(venue)) {
        const QString place = "Lat: " + *venue.latitude + ", Lng: " + *venue.longitude;
        return {VenueCell::Mark, place, place};
    }
    const auto isNowhere = [](const std::optional<QString> &degrees) {
        return degrees && degrees->trimmed().compare("N/A", Qt::CaseInsensitive) == 0;
    };
    if (isNowhere(venue.latitude) || isNowhere(venue.longitude)) return {VenueCell::Failure, "Not Found"};
    return {VenueCell::Button, "Get Location"};
}

VenueCell capacityOf(const Venue &venue, const VenueMarks &marks) {
    const QString key = venue.key();
    if (marks.beingMeasured.contains(key)) return {VenueCell::Busy, "Looking for the capacity"};
    if (lacksCapacity(venue))
        return marks.withoutCapacity.contains(key) ? VenueCell{VenueCell::Failure, "Not Found"}
                                                   : VenueCell{VenueCell::Button, "Get Capacity"};
    if (venue.isCapacityConfident) return {VenueCell::Text, *venue.capacity};
    return {VenueCell::Estimate, *venue.capacity, "AI Estimation - Please verify"};
}

} // namespace

VenueCell cellOf(const Venue &venue, VenueColumn column, const VenueMarks &marks) {
    switch (column) {
    case VenueColumn::Saved:
        return tickOf(venue, marks);
    case VenueColumn::Name:
        return {VenueCell::Text, venue.venueName};
    case VenueColumn::Location:
        return {VenueCell::Text, venue.location};
    case VenueColumn::Type:
        return {VenueCell::Text, shownType(venue)};
    case VenueColumn::Mentions:
        return {VenueCell::Text, QString::number(venue.mentionCount)};
    case VenueColumn::Score:
        return {VenueCell::Text, shownScore(venue)};
    case VenueColumn::Tier:
        return {VenueCell::Text, venue.venueTier.value_or("-")};
    case VenueColumn::Coordinates:
        return coordinatesOf(venue, marks);
    case VenueColumn::Capacity:
        return capacityOf(venue, marks);
    }
    return {};
}

QStringList festivalLines(const Venue &venue) {
    if (!venue.isFestival) return {};
    QStringList lines{"Festival: " + venue.festivalName.value_or(QString())};
    if (venue.festivalDate) lines << "Date: " + venue.festivalDate->date().toString(Qt::ISODate);
    return lines;
}

bool isFestivalDuring(const Tour &tour, const Venue &venue) {
    if (!venue.isFestival || !venue.festivalDate || !tour.startDate || !tour.endDate) return false;
    const QDate date = venue.festivalDate->date();
    return date >= tour.startDate->date() && date <= tour.endDate->date();
}
