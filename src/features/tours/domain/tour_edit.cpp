#include "features/tours/domain/tour_edit.h"

#include "core/utils/formatters.h"
#include "core/utils/text_direction.h"
#include "features/tours/domain/plan_dates.h"
#include "features/tours/domain/tour_lists.h"

#include <QSet>

// Lists that an edit doesn't name stay as they are: reading them anew would make every record another one.
Tour withEdit(const Tour &tour, const JsonObject &changes) {
    Tour base = tour;
    eachList([&](const char *, auto list) { base.*list = {}; });
    JsonObject map = base.toMap();
    for (const auto &change : changes) map.set(change.key, change.value);
    map.set("id", tour.id);
    Tour changed = Tour::fromMap(map);
    eachList([&](const char *key, auto list) {
        if (!changes.contains(QString(key))) changed.*list = tour.*list;
    });
    return tourDates(changed) == tourDates(tour) ? changed : withPlanFittedToDates(std::move(changed));
}

QList<Shared<ItineraryItem>> showsLeftOut(const Tour &tour, const JsonObject &changes) {
    const auto plan = currentPlan(tour.tourPlans);
    if (!plan) return {};
    const auto changed = currentPlan(withEdit(tour, changes).tourPlans);
    QSet<QDate> days;
    for (const auto &day : changed->itinerary) days << day->date.date();
    QList<Shared<ItineraryItem>> shows = plan->itinerary;
    shows.removeIf([&days](const Shared<ItineraryItem> &day) {
        return days.contains(day->date.date()) || day->activity != showDay || day->venueName.isEmpty();
    });
    return shows;
}

QString warningAbout(const QList<Shared<ItineraryItem>> &shows, const DateFormat &format) {
    constexpr qsizetype mostNamed = 3;
    QStringList names;
    for (const auto &show : shows.first(std::min(mostNamed, shows.size())))
        names << inLine(show->venueName) + " (" + format(show->date) + ')';
    if (shows.size() > mostNamed) names << QString("%1 more").arg(shows.size() - mostNamed);
    const auto confirmed = std::ranges::count_if(shows, [](const auto &show) { return show->confirmed; });
    const QString sure = confirmed == 0      ? QString()
                         : shows.size() == 1 ? " This show is confirmed."
                         : confirmed == 1    ? " One of these shows is confirmed."
                                             : QString(" %1 of these shows are confirmed.").arg(confirmed);
    return inOneLine(names) + (shows.size() == 1 ? " lies" : " lie") +
           " outside the new dates and would be gone from the itinerary." + sure;
}
