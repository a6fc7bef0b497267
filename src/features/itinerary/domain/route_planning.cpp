#include "features/itinerary/domain/route_planning.h"

#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

namespace {

constexpr int longestSegment = 14;

int daysBetween(QDate first, QDate last) { return int(first.daysTo(last)) + 1; }

// How many days at the end are shows, or are none.
int trailing(const ItineraryDays &days, bool shows) {
    const auto isOther = [shows](const auto &day) { return isShow(*day) != shows; };
    return int(std::find_if(days.rbegin(), days.rend(), isOther) - days.rbegin());
}

} // namespace

RouteSegments::RouteSegments(const Tour &tour, RouteOptions options, QDate today)
    : tour(tour),
      options(std::move(options)),
      first(tour.startDate ? tour.startDate->date() : today),
      last(tour.endDate ? lastPlannedDay(first, tour.endDate->date()) : today),
      totalDays(tour.startDate && tour.endDate ? std::max(0, daysBetween(first, last)) : 0),
      start(first) {}

int RouteSegments::count() const { return std::max(1, (totalDays + longestSegment - 1) / longestSegment); }

QDate RouteSegments::segmentEnd() const {
    return totalDays > longestSegment ? std::min(start.addDays(longestSegment - 1), last) : last;
}
int RouteSegments::segmentDays() const { return daysBetween(start, segmentEnd()); }

std::optional<QString> RouteSegments::nextPrompt() const {
    const bool isOver = daysBefore > 0 && start > last;
    if (isOver) return {};
    QList<Shared<Venue>> venues = tour.savedVenues;
    venues.removeIf([this](const auto &venue) { return usedVenues.contains(venue->venueName); });
    return routePrompt({.first = start,
                        .last = segmentEnd(),
                        .daysBefore = daysBefore,
                        .totalDays = totalDays,
                        .previousLocation = here,
                        .showsBefore = showsInARow,
                        .othersBefore = othersInARow,
                        .venues = venues,
                        .showDates = tour.selectionMode == DateSelectionMode::Range ? QList<QDate>() : tourDates(tour),
                        .startCity = tour.startCity.value_or(QString()),
                        .endCity = tour.endCity.value_or(QString()),
                        .tourName = tour.name},
                       options);
}

void RouteSegments::add(const std::optional<TourPlan> &answer) {
    if (answer && !answer->itinerary.isEmpty())
        addAnswer(*answer);
    else
        addDaysOff();
    daysBefore += std::max(1, segmentDays());
    start = segmentEnd().addDays(1);
}

void RouteSegments::addAnswer(const TourPlan &answer) {
    hasAnswer = true;
    if (rationale.isEmpty()) rationale = answer.rationale;
    for (const auto &day : answer.itinerary)
        if (isShow(*day) && !day->venueName.isEmpty()) usedVenues << day->venueName;
    here = answer.itinerary.last()->locationName;
    showsInARow = trailing(answer.itinerary, true);
    othersInARow = trailing(answer.itinerary, false);
    days << answer.itinerary;
}

void RouteSegments::addDaysOff() {
    const QString place = !here.isEmpty() ? here : tour.startCity.value_or("TBD");
    for (int i = 0; i < segmentDays(); ++i)
        days << shared(ItineraryItem{.day = daysBefore + i + 1,
                                     .date = DateTime(start.addDays(i)),
                                     .activity = dayOff,
                                     .locationName = place,
                                     .summary = "Day off."});
    if (!failedRanges.isEmpty() && failedRanges.last().second.addDays(1) == start)
        failedRanges.last().second = segmentEnd();
    else
        failedRanges << std::pair(start, segmentEnd());
}

std::optional<TourPlan> RouteSegments::plan(const DateTime &now) const {
    if (!hasAnswer) return {};
    return TourPlan{.rationale = rationale.isEmpty() && count() > 1
                                     ? QString("Itinerary generated in %1 segments.").arg(count())
                                     : rationale,
                    .itinerary = numberedDays(days),
                    .createdAt = now};
}
