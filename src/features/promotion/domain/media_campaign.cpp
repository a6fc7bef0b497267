#include "features/promotion/domain/media_campaign.h"

#include "core/utils/formatters.h"
#include "core/utils/search_text.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

#include <QSet>

namespace {

const QStringList usualTypes{"Newspaper", "Radio Station", "Magazine", "Online Outlet", "TV Station"};

QSet<QString> venueNames(const Tour &tour) {
    QSet<QString> names;
    for (const auto &venue : tour.savedVenues) names << venue->venueName;
    return names;
}

bool passes(const MediaOutlet &outlet, const QString &filter) {
    if (filter == CampaignFilter::contacted) return isContacted(outlet);
    return filter != CampaignFilter::toContact || !isContacted(outlet);
}

bool matches(const MediaOutlet &outlet, const QString &sought) {
    const auto holds = [&sought](const QString &text) { return holdsText(text, sought); };
    return sought.isEmpty() || holds(outlet.name) || holds(outlet.type) || holds(outlet.location) ||
           holds(outlet.contactFirstName.value_or(QString())) || holds(outlet.contactLastName.value_or(QString()));
}

class Grouping { // in the order in which their places come
public:
    explicit Grouping(const Tour &tour) : venues(venueNames(tour)) {}
    bool isVenue(const QString &source) const { return venues.contains(source); }

    void add(const Shared<MediaOutlet> &outlet) {
        const QString &source = outlet->searchSource;
        if (!places.contains(source)) {
            places.insert(source, groups.size());
            groups.append({.source = source, .isVenue = isVenue(source), .types = {}});
        }
        auto &types = groups[places[source]].types;
        auto type = std::ranges::find(types, outlet->type, &OutletsOfType::type);
        if (type == types.end()) type = types.insert(types.end(), {outlet->type, {}});
        type->outlets << outlet;
    }

    QList<OutletGroup> withTypesBy(const std::function<int(const QString &type)> &rank) {
        for (OutletGroup &group : groups)
            std::ranges::sort(group.types, {},
                              [&rank](const OutletsOfType &each) { return std::pair(rank(each.type), each.type); });
        return groups;
    }

private:
    const QSet<QString> venues;
    QList<OutletGroup> groups;
    QHash<QString, qsizetype> places; // of the groups, by source
};

int placeAmongUsual(const QString &type) { // others come after them
    const auto place = usualTypes.indexOf(type);
    return int(place < 0 ? usualTypes.size() : place);
}

} // namespace

MediaOutlets campaignOf(const Tour &tour) {
    MediaOutlets campaign = tour.savedMedia;
    campaign.removeIf([](const auto &outlet) { return !outlet->savedToCampaign; });
    return campaign;
}

CampaignFigures figuresOf(const MediaOutlets &campaign) {
    CampaignFigures figures{.outlets = int(campaign.size())};
    for (const auto &outlet : campaign) {
        const bool isReachable = outlet->hasValidEmail();
        figures.contacted += isContacted(*outlet);
        figures.withEmail += isReachable;
        figures.ready += isReachable && !isContacted(*outlet);
    }
    return figures;
}

MediaOutlets readyOutlets(const Tour &tour) {
    MediaOutlets ready = campaignOf(tour);
    QSet<OutletKey> known;
    ready.removeIf([&known](const auto &outlet) {
        if (isContacted(*outlet) || !outlet->hasValidEmail() || known.contains(keyOf(*outlet))) return true;
        known << keyOf(*outlet);
        return false;
    });
    return ready;
}

QStringList unreachableOutlets(const Tour &tour) {
    QStringList told;
    for (const auto &outlet : campaignOf(tour))
        if (!isContacted(*outlet) && isKnown(outlet->email) && !outlet->hasValidEmail())
            told << outlet->name + ": " + *outlet->email;
    told.removeDuplicates();
    return told;
}

qsizetype OutletGroup::count() const {
    qsizetype count = 0;
    for (const OutletsOfType &each : types) count += each.outlets.size();
    return count;
}

QList<OutletGroup> campaignGroups(const Tour &tour, const QString &filter, const QString &search) {
    const QString sought = search.trimmed();
    Grouping grouping(tour);
    for (const auto &outlet : campaignOf(tour))
        if (passes(*outlet, filter) && matches(*outlet, sought)) grouping.add(outlet);
    QList<OutletGroup> groups = grouping.withTypesBy(&placeAmongUsual);
    std::ranges::sort(groups, {}, &OutletGroup::source);
    return groups;
}

QList<OutletGroup> discoveredGroups(const Tour &tour, const MediaOutlets &latest, bool isAroundVenues) {
    Grouping grouping(tour);
    QHash<QString, QSet<OutletKey>> known; // by source
    for (const MediaOutlets &outlets : {latest, MediaOutlets(tour.savedMedia)})
        for (const auto &outlet : outlets) {
            if (grouping.isVenue(outlet->searchSource) != isAroundVenues) continue;
            auto &ofSource = known[outlet->searchSource];
            if (ofSource.contains(keyOf(*outlet))) continue;
            ofSource << keyOf(*outlet);
            grouping.add(outlet);
        }
    return grouping.withTypesBy([](const QString &) { return 0; });
}

QString titleOf(const OutletGroup &group) { return (group.isVenue ? "Venue: " : "Location: ") + group.source; }

QString countOf(const OutletGroup &group) { return counted(group.count(), "outlet"); }

QString pluralOf(const QString &type) { return type.isEmpty() ? "Others" : type + "s"; }
