#include "local_service/web/gig_dates.h"

#include "local_service/variety.h"

namespace local_service {

QList<Gig> gigsAt(const ListedVenue &venue, QDate today) {
    QList<Gig> gigs;
    const Variety vary(venue.id.toUInt());
    const int shareOfDays = vary.between(0, 45, 1); // in percent; some places list nothing
    for (QDate date = today.addDays(1); date < today.addDays(180); date = date.addDays(1)) {
        const auto day = quint32(date.toJulianDay());
        const int eager = date.dayOfWeek() >= 4 ? shareOfDays * 2 : shareOfDays / 3;
        if (vary.between(0, 99, day) < eager) gigs.append({date, vary.of(knownActs(), day + 1), &venue});
    }
    return gigs;
}

QList<Gig> historyOf(const QString &artist, QDate today) {
    QList<Gig> gigs;
    for (const ListedVenue &venue : venueDirectory())
        if (venue.artists.contains(artist))
            gigs.append({today.addDays(-Variety(venue.id.toUInt(), quint32(qHash(artist, 0))).between(20, 2400, 1)),
                         artist, &venue});
    std::ranges::sort(gigs, std::ranges::greater(), &Gig::date);
    return gigs;
}

} // namespace local_service
