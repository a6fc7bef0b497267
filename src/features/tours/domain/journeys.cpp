#include "features/tours/domain/journeys.h"

namespace {

bool isBetweenShows(const ItineraryItem &day) {
    return (day.activity == travelDay || day.activity == dayOff) && day.venueName.isEmpty();
}

QStringList placesOfNextShow(const ItineraryDays &days) { // empty behind the last one
    QStringList places(days.size());
    for (qsizetype i = days.size() - 1; i > 0; --i)
        places[i - 1] = isShow(*days[i]) && !days[i]->locationName.isEmpty() ? days[i]->locationName : places[i];
    return places;
}

// A journey that ends where it begins was left behind by the shows of an older plan.
DayTie tieOf(const ItineraryItem &day, const QString &here, const QString &next) {
    if (!isBetweenShows(day) || day.locationName.isEmpty()) return {};
    const bool isHere = day.locationName == here;
    if (day.activity == dayOff && isHere) return {DayTie::To::DayBefore, here};
    return isHere || day.locationName == next ? DayTie{DayTie::To::NextShow, next} : DayTie();
}

QStringList placesOfShows(const ItineraryDays &days) {
    QStringList places;
    for (const auto &day : days) places << (isShow(*day) ? day->locationName : QString());
    return places;
}

} // namespace

QList<DayTie> tiesOf(const ItineraryDays &days) {
    const QStringList next = placesOfNextShow(days);
    QList<DayTie> ties;
    QString here;
    for (qsizetype i = 0; i < days.size(); ++i) {
        ties << tieOf(*days[i], here, next[i]);
        if (!days[i]->locationName.isEmpty()) here = days[i]->locationName;
    }
    return ties;
}

ItineraryDays withTies(ItineraryDays days, const QList<DayTie> &ties) {
    const QStringList next = placesOfNextShow(days);
    QString here;
    for (qsizetype i = 0; i < days.size(); ++i) {
        const QString place = ties[i].to == DayTie::To::NextShow ? next[i] : here;
        const bool isTied = ties[i].to != DayTie::To::Nothing && isBetweenShows(*days[i]); // it may be a show by now
        if (isTied && !place.isEmpty() && place != ties[i].place && place != days[i]->locationName) {
            ItineraryItem day = *days[i];
            day.locationName = place;
            day.summary = day.activity == travelDay ? "Travel to " + place.section(',', 0, 0) : QString();
            days[i] = shared(std::move(day));
        }
        if (!days[i]->locationName.isEmpty()) here = days[i]->locationName;
    }
    return days;
}

ItineraryDays withExchanged(const ItineraryDays &days, qsizetype place, qsizetype other) {
    QList<DayTie> ties = tiesOf(days);
    ties.swapItemsAt(place, other);
    ItineraryDays exchanged = days;
    exchanged[place] = shared(movedTo(*days[other], *days[place]));
    exchanged[other] = shared(movedTo(*days[place], *days[other]));
    return withTies(std::move(exchanged), ties);
}

ItineraryDays withJourneysOf(ItineraryDays days, const ItineraryDays &former) {
    if (placesOfShows(days) != placesOfShows(former)) return days; // others have moved some since
    for (qsizetype i = 0; i < days.size(); ++i) {
        if (!isBetweenShows(*days[i]) || days[i]->activity != former[i]->activity) continue;
        ItineraryItem day = *days[i];
        day.locationName = former[i]->locationName;
        day.summary = former[i]->summary;
        if (day != *days[i]) days[i] = shared(std::move(day));
    }
    return days;
}
