#include "features/itinerary/domain/planning_overview_data.h"

#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary.h"

namespace {

bool isOff(const ItineraryItem &day) { return day.activity.compare(dayOff, Qt::CaseInsensitive) == 0; }
bool isFilled(const QString &text) { return !text.trimmed().isEmpty(); }

QString titleOf(const GroupedActivity &entry) {
    if (entry.activity == showDay)
        return isFilled(entry.firstItem->venueName) ? entry.firstItem->venueName : "Venue to be decided";
    if (entry.count == 1) return entry.activity;
    const QString count = QString::number(entry.count);
    return entry.activity.toLower() == "travel day" ? count + " Travel Days" : count + "x " + entry.activity;
}

QString subtitleOf(const GroupedActivity &entry, const DateFormat &format) {
    const QString first = format(entry.firstItem->date);
    if (entry.count > 1) return first + " - " + format(entry.lastItem->date);
    const QString place = entry.firstItem->locationName;
    return isFilled(place) ? first + " · " + place : first;
}

} // namespace

PlanningOverviewData PlanningOverviewData::fromItinerary(ItineraryDays days, QDate today) {
    PlanningOverviewData data;
    stableSort(days, [](const auto &a, const auto &b) { return a->date.isBefore(b->date); });
    for (const auto &day : std::as_const(days)) {
        data.hasShows = data.hasShows || isShow(*day);
        if (day->date.date() < today || isOff(*day)) continue;
        if (isShow(*day) && !day->confirmed) ++data.unconfirmedUpcomingShows;

        GroupedActivity *last = data.groupedActivities.isEmpty() ? nullptr : &data.groupedActivities.last();
        if (last && last->activity == day->activity && !isShow(*day)) {
            ++last->count;
            last->lastItem = day;
        } else {
            data.groupedActivities << GroupedActivity{.activity = day->activity, .firstItem = day, .lastItem = day};
        }
    }
    return data;
}

int PlanningOverviewData::nextShow() const {
    const auto show = std::ranges::find(groupedActivities, QString(showDay), &GroupedActivity::activity);
    return show == groupedActivities.end() ? 0 : int(show - groupedActivities.begin());
}

OverviewTexts overviewTexts(const GroupedActivity *entry, const DateFormat &format) {
    if (!entry)
        return {"Your itinerary", "No upcoming shows", "Your previous shows are available in the itinerary below.", {}};
    const bool isOfShow = entry->activity == showDay;
    return {.label = isOfShow ? "Next show" : "Upcoming activity",
            .title = titleOf(*entry),
            .subtitle = subtitleOf(*entry, format),
            .isConfirmed = isOfShow ? std::optional(entry->firstItem->confirmed) : std::nullopt};
}

QString confirmationsNeeded(int shows) {
    if (shows == 0) return {};
    return QString("%1 upcoming %2 confirmation.").arg(shows).arg(shows == 1 ? "show needs" : "shows need");
}
