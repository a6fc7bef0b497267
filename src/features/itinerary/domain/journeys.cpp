#include "features/itinerary/domain/journeys.h"

namespace {

bool isBetweenShows(const ItineraryItem &day) {
    return (day.activity == travelDay || day.activity == dayOff) && day.venueName.isEmpty();
}

QStringList placesOfNextShow(const ItineraryDays &days) { // empty behind the last one
    QStringList places(days.size());
    for (qsizetype i = days.size() - 1; i > 0; --i)
        places[i - 1] = isShow(*days[i]) ? days[i]->locationName : places[i];
    return places;
}

} // namespace

QList<DayTie> tiesOf(const ItineraryDays &days) {
    const QStringList next = placesOfNextShow(days);
    QList<DayTie> ties(days.size(), DayTie::None);
    QString here;
    for (qsizetype i = 0; i < days.size(); ++i) {
        const ItineraryItem &day = *days[i];
        if (day.locationName.isEmpty()) continue;
        if (isBetweenShows(day) && day.locationName == (day.activity == travelDay ? next[i] : here))
            ties[i] = day.activity == travelDay ? DayTie::NextShow : DayTie::DayBefore;
        here = day.locationName;
    }
    return ties;
}

ItineraryDays withTies(ItineraryDays days, const QList<DayTie> &ties) {
    const QStringList next = placesOfNextShow(days);
    QString here;
    for (qsizetype i = 0; i < days.size(); ++i) {
        const QString place = ties[i] == DayTie::NextShow ? next[i] : ties[i] == DayTie::DayBefore ? here : QString();
        if (!place.isEmpty() && place != days[i]->locationName) {
            ItineraryItem day = *days[i];
            day.locationName = place;
            day.summary = day.activity == travelDay ? "Travel to " + place.section(',', 0, 0) : QString();
            days[i] = shared(std::move(day));
        }
        if (!days[i]->locationName.isEmpty()) here = days[i]->locationName;
    }
    return days;
}

ItineraryDays withSummariesOf(ItineraryDays days, const ItineraryDays &former) {
    for (const auto &before : former) {
        if (!isBetweenShows(*before)) continue;
        days = withDay(std::move(days), before->day, [&before](ItineraryItem &day) {
            if (day.activity == before->activity && day.locationName == before->locationName)
                day.summary = before->summary;
        });
    }
    return days;
}
