#include "features/venues/domain/research_rules.h"

ResearchFilter::ResearchFilter(const VenueFilters &filters, const ResearchChoices &choices)
    : countries(filters.mainListSelectedCountries),
      sizes(filters.mainListSelectedSizeRanges),
      types(choices.venueTypes),
      takesUnknownTypes(choices.includesUnknownTypes) {}

bool ResearchFilter::isOfType(const Venue &venue) const { return ::isOfType(venue, types, takesUnknownTypes); }

bool ResearchFilter::counts(const Venue &venue) const {
    return isOfCountry(venue) && isOfSize(venue, sizes, Unknown::Pass) && ::isOfType(venue, types, true);
}

QList<Shared<Venue>> takenInTurns(const QList<Shared<Venue>> &venues, int limit) {
    QList<QList<Shared<Venue>>> groups;
    QHash<QString, qsizetype> places; // of the groups, by type
    for (const auto &venue : venues) {
        const QString type = venue->venueType.value_or(QString()).trimmed().toLower();
        if (!places.contains(type)) {
            places.insert(type, groups.size());
            groups.append(QList<Shared<Venue>>());
        }
        groups[places[type]] << venue;
    }
    const qsizetype count = std::min(qsizetype(std::max(limit, 0)), venues.size());
    QList<Shared<Venue>> taken;
    for (qsizetype turn = 0; taken.size() < count; ++turn)
        for (const auto &group : std::as_const(groups))
            if (turn < group.size() && taken.size() < count) taken << group[turn];
    return taken;
}
