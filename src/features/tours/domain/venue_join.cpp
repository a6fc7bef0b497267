#include "features/tours/domain/venue_join.h"

#include "core/values/stable_sort.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/list_join.h"
#include "features/tours/domain/venue_findings.h"

#include <QSet>

namespace {

// A user may accept or unlock the venue's answers, but a newer answer is never lost.
Json joinBothShows(const Sides &show) {
    const bool areAnswered = !isNothing(show.theirs[u"venueSubmission"]) || !isNothing(show.mine[u"venueSubmission"]);
    Rules rules{.groups = {{{"status", "isReopened", "venueSubmission"}, areAnswered}},
                .joins = {{"notes", &joinLines}, {"technicalNotes", &joinLines}}};
    if (sameContent(show.mine[u"activeAdvanceTemplate"], show.theirs[u"activeAdvanceTemplate"]))
        rules.joins.insert("advanceData", &joinFields);
    else
        rules.groups << Group{{"activeAdvanceTemplate", "advanceData"}};
    return reopenIfChanged(show, joinKeyByKey(show, rules));
}

Json joinShow(const Sides &show) { return joinRecord(show, &joinBothShows); }

// Each side marks and unmarks days.
Json joinFreeDates(const Sides &dates) {
    if (!mayBeChangedByMe(dates)) return dates.theirs;
    Json::List joined = joinList(dates, [](const Json &date) { return date.toString(); }, {&joinAsOneValue}).list();
    stableSort(joined, [](const Json &a, const Json &b) { return a.toString() < b.toString(); });
    return joined;
}

bool isTold(const Json &value) { return !isNothing(value) && isKnown(value.text()); }

// One side may have typed what a lookup on the other didn't find, or only guessed.
bool isBetterPlaced(const Json &one, const Json &other) {
    const auto hasPlace = [](const Json &venue) { return isTold(venue[u"latitude"]) && isTold(venue[u"longitude"]); };
    return hasPlace(one) && !hasPlace(other);
}

bool isBetterMeasured(const Json &one, const Json &other) {
    const auto certainty = [](const Json &venue) {
        return isTold(venue[u"capacity"]) ? 1 + int(venue[u"isCapacityConfident"].toBool()) : 0;
    };
    return certainty(one) > certainty(other);
}

// A show that was given up frees its night, whatever the user had said of that before.
bool isFreeAgain(const Json &venue, const Json &date) {
    return venue[u"availableDates"].list().contains(date) && venue[u"declinedDates"].list().contains(date);
}

Json joinVenue(const Sides &venue) {
    const Rules rules{
        .groups = {{{"latitude", "longitude"}, isBetterPlaced(venue.theirs, venue.mine)},
                   {{"capacity", "isCapacityConfident"}, isBetterMeasured(venue.theirs, venue.mine)}},
        .joins = {{"confirmedSchedule", &joinShow},
                  {"availableDates", &joinFreeDates},
                  {"declinedDates", &joinFreeDates}},
    };
    Json joined = joinKeyByKey(venue, rules);
    const Json::List &declined = joined[u"declinedDates"].list();
    if (declined.isEmpty() || joined == venue.mine || joined == venue.theirs) return joined;
    Json::List free = joined[u"availableDates"].list(); // one side may have looked up what the other declined
    free.removeIf([&](const Json &date) {
        return declined.contains(date) && !isFreeAgain(venue.mine, date) && !isFreeAgain(venue.theirs, date);
    });
    JsonObject agreed = joined.map();
    agreed.set("availableDates", free);
    return agreed;
}

QStringList keysOf(const Json::List &venues) {
    QStringList keys;
    for (const auto &venue : venues) keys << venueKey(venue);
    return eachOnce(keys);
}

QString advanceToken(const Json &venue) { return venue[u"confirmedSchedule"][u"advanceToken"].toString(); }

QString nameAndPlace(const Json &venue) {
    const QString name = venue[u"venueName"].toString().trimmed().toLower();
    return name.isEmpty() ? name : name + '\n' + venue[u"location"].toString().trimmed().toLower();
}

// Names each venue as it is named among the known ones, also when its key changed there: by its advance token, else by
// name and place.
NamedList namedAsIn(const NamedList &known, const Json::List &venues) {
    const QStringList keys = keysOf(venues);
    const QSet<QString> knownNames(known.names.begin(), known.names.end());
    QStringList names;
    QSet<QString> taken;
    for (const QString &key : keys) {
        names << (knownNames.contains(key) ? key : QString());
        taken.insert(names.last());
    }
    for (const Identity trait : {&advanceToken, &nameAndPlace}) {
        QHash<QString, QString> owners;
        for (qsizetype i = known.names.size() - 1; i >= 0; --i)
            if (!taken.contains(known.names[i])) owners.insert(trait(known.elements[i]), known.names[i]);
        owners.remove(QString());
        for (qsizetype i = 0; i < venues.size() && !owners.isEmpty(); ++i) {
            if (!names[i].isNull()) continue;
            const QString owner = owners.take(trait(venues[i]));
            if (owner.isNull() || taken.contains(owner)) continue;
            names[i] = owner;
            taken.insert(owner);
        }
    }
    for (qsizetype i = 0; i < venues.size(); ++i)
        if (names[i].isNull()) names[i] = keys[i];
    return {names, venues};
}

} // namespace

QString venueKey(const Json &venue) {
    const QString id = venue[u"venueId"].toString();
    return id.isEmpty() ? venue[u"venueName"].toString() + "-" + venue[u"location"].toString() : "id-" + id;
}

Json joinSavedVenues(const Sides &venues) {
    const NamedList mine{keysOf(venues.mine.list()), venues.mine.list()};
    const NamedList theirs = namedAsIn(mine, venues.theirs.list());
    const NamedList both{mine.names + theirs.names, mine.elements + theirs.elements};
    const auto common = venues.common.each([&both](const Json &known) { return namedAsIn(both, known.list()); });
    return joinElements({common, mine, theirs}, {&joinVenue});
}

Json::List joinDiscoveredVenues(const Sides &venues, const Json::List &saved) {
    QSet<QString> gone;
    for (const auto &venue : saved) gone.insert(venueKey(venue));
    const Identity identity = [](const Json &venue) {
        return venue[u"venueName"].toString() + "-" + venue[u"location"].toString();
    };
    std::optional<Common<QHash<QString, Json>>> common; // made only when some candidate differs: there may be thousands
    const auto joinBoth = [&](const Json &mine, const Json &theirs) {
        if (venues.common.values.isEmpty() || mine == theirs || sameContent(mine, theirs)) return theirs;
        if (!common)
            common = venues.common.each([&identity](const Json &known) {
                QHash<QString, Json> found;
                for (const auto &venue : known.list()) found.insert(identity(venue), venue);
                return found;
            });
        const Sides venue(common->each([&](const auto &known) { return known.value(identity(mine)); }), mine, theirs);
        return isNothing(venue.common.latest()) ? theirs : joinVenue(venue);
    };
    Json::List joined = unionOf(venues.mine.list(), venues.theirs.list(), identity, joinBoth);
    joined.removeIf([&gone](const Json &venue) { return gone.contains(venueKey(venue)); });
    return joined;
}
