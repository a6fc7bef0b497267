#include "features/tours/domain/tour_join.h"

#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary_join.h"
#include "features/tours/domain/paper_join.h"

#include <QMap>
#include <QSet>

namespace {

const QList<Group> tourGroups{
    {{"startDate", "endDate", "selectedDates", "selectionMode", "ruleDays", "ruleFrequency"}},
    {{"artist", "artistId", "artistImageUrl", "artistGenre", "artistBio"}},
};

// ---- the lists of a tour ----

Json joinReminders(const Sides &sides) {
    return joinList(sides, [](const Json &reminder) { return reminder[u"id"].toString(); }, {&joinFields});
}

Json joinOutlet(const Sides &outlet) { // a name greets whom the address belongs to
    static const Rules rules{.groups = {{{"email", "contactFirstName", "contactLastName"}}}, .joins = {}};
    return joinKeyByKey(outlet, rules);
}

Json joinOutlets(const Sides &sides) {
    const Identity nameAndType = [](const Json &outlet) {
        const QString name = outlet[u"name"].toString();
        return name.isEmpty() ? name : name + '\n' + outlet[u"type"].toString();
    };
    return joinList(sides, nameAndType, {&joinOutlet});
}

// Settings of the tour are kept as notes: each machine may have made its own, under the same title.
bool isSetting(const QString &title) {
    static const QSet<QString> titles{"Venue Email Template",   "Media Email Template",    "Contract Email Template",
                                      "Invoice Email Template", "Tour Public Description", "General Notes"};
    return titles.contains(title) || title.startsWith("Wizard ");
}

bool isTemplate(const QString &title) { return title.endsWith(" Template") || title.startsWith("Wizard "); }

QString noteIdentity(const Json &note) {
    const QString title = note[u"title"].toString(), id = note[u"id"].toString();
    return isSetting(title) ? "title " + title : id.isEmpty() ? id : "id " + id;
}

Json joinTexts(const Sides &sides) {                   // in a list without doubles
    if (sides.mine == sides.theirs) return sides.mine; // there may be thousands
    return joinList(sides, [](const Json &text) { return text.text(); }, {&joinAsOneValue});
}

// What the research of a tour looks for stands in notes: "Leeds, UK|Cork, Ireland". Without a bar it is one text.
Json joinChoices(const Sides &contents) {
    const auto areChoices = [](const Json &content) {
        return content.toString().contains('|') || !content.toString().contains(',');
    };
    if (!areChoices(contents.mine) || !areChoices(contents.theirs)) return joinAsOneValue(contents);
    const Json joined = joinTexts(
        contents.each([](const Json &content) { return Json(content.toString().split('|', Qt::SkipEmptyParts)); }));
    QStringList choices;
    for (const auto &choice : joined.list()) choices << choice.text();
    const bool isLoneWithComma = choices.size() == 1 && choices.first().contains(',');
    return choices.join('|') + (isLoneWithComma ? "|" : "");
}

bool holdsChoices(const QString &title) {
    return title == "Wizard Filter City" || title == "Wizard Full Searched Cities" ||
           title == "Wizard Filter Venue Types";
}

Json joinNotes(const Sides &sides) {
    const Join joinNote = [](const Sides &note) {
        static const Rules choices{.groups = {}, .joins = {{"content", &joinChoices}}};
        if (holdsChoices(note.mine[u"title"].toString())) return joinKeyByKey(note, choices);
        if (isTemplate(note.mine[u"title"].toString())) return joinFields(note);
        static const Rules lines{.groups = {}, .joins = {{"content", &joinLines}}};
        return joinKeyByKey(note, lines);
    };
    return joinList(sides, &noteIdentity, {joinNote});
}

// ---- venues ----

// A user may accept or unlock the venue's answers, but a newer answer is never lost.
Json joinBothShows(const Sides &show) {
    const bool areAnswered = !isNothing(show.theirs[u"venueSubmission"]) || !isNothing(show.mine[u"venueSubmission"]);
    Rules rules{.groups = {{{"status", "venueSubmission"}, areAnswered}},
                .joins = {{"notes", &joinLines}, {"technicalNotes", &joinLines}}};
    if (sameContent(show.mine[u"activeAdvanceTemplate"], show.theirs[u"activeAdvanceTemplate"]))
        rules.joins.insert("advanceData", &joinFields);
    else
        rules.groups << Group{{"activeAdvanceTemplate", "advanceData"}};
    return joinKeyByKey(show, rules);
}

Json joinShow(const Sides &show) { return joinRecord(show, &joinBothShows); }

// Each side marks and unmarks days.
Json joinFreeDates(const Sides &dates) {
    if (!mayBeChangedByMe(dates)) return dates.theirs;
    Json::List joined = joinList(dates, [](const Json &date) { return date.toString(); }, {&joinAsOneValue}).list();
    stableSort(joined, [](const Json &a, const Json &b) { return a.toString() < b.toString(); });
    return joined;
}

Json joinVenue(const Sides &venue) {
    static const Rules rules{
        .groups = {{{"latitude", "longitude"}}, {{"capacity", "isCapacityConfident"}}},
        .joins = {{"confirmedSchedule", &joinShow}, {"availableDates", &joinFreeDates}},
    };
    return joinKeyByKey(venue, rules);
}

QString venueKey(const Json &venue) {
    const QString id = venue[u"venueId"].toString();
    return id.isEmpty() ? venue[u"venueName"].toString() + "-" + venue[u"location"].toString() : "id-" + id;
}

QStringList venueKeys(const Json::List &venues) {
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
QStringList namedAsIn(const Json::List &known, const QStringList &names, const Json::List &venues) {
    const QStringList keys = venueKeys(venues);
    const QSet<QString> knownNames(names.begin(), names.end());
    QStringList found;
    QSet<QString> taken;
    for (const auto &key : keys) {
        found << (knownNames.contains(key) ? key : QString());
        taken.insert(found.last());
    }
    for (const Identity trait : {&advanceToken, &nameAndPlace}) {
        QHash<QString, QString> owners;
        for (qsizetype i = known.size() - 1; i >= 0; --i)
            if (!taken.contains(names[i])) owners.insert(trait(known[i]), names[i]);
        owners.remove(QString());
        for (qsizetype i = 0; i < venues.size() && !owners.isEmpty(); ++i) {
            if (!found[i].isNull()) continue;
            const QString owner = owners.take(trait(venues[i]));
            if (owner.isNull() || taken.contains(owner)) continue;
            found[i] = owner;
            taken.insert(owner);
        }
    }
    for (qsizetype i = 0; i < venues.size(); ++i)
        if (found[i].isNull()) found[i] = keys[i];
    return found;
}

Json joinSavedVenues(const Sides &sides) {
    const Json::List &mine = sides.mine.list(), &theirs = sides.theirs.list();
    Names names;
    names.mine = venueKeys(mine);
    names.theirs = namedAsIn(mine, names.mine, theirs);
    for (const auto &known : sides.common)
        names.common << namedAsIn(mine + theirs, names.mine + names.theirs, known.value.list());
    return joinElements(sides, names, {&joinVenue});
}

// Candidates are only ever found: all of both sides, except those that have been saved since.
Json::List joinDiscoveredVenues(const Sides &sides, const Json::List &saved) {
    QSet<QString> gone;
    for (const auto &venue : saved) gone.insert(venueKey(venue));
    const Identity identity = [](const Json &venue) {
        return venue[u"venueName"].toString() + "-" + venue[u"location"].toString();
    };
    QList<QHash<QString, Json>> common; // looked at only when some candidate differs: there may be thousands
    const auto joinBoth = [&](const Json &mine, const Json &theirs) {
        if (sides.common.isEmpty() || mine == theirs || sameContent(mine, theirs)) return theirs;
        for (qsizetype i = common.size(); i < sides.common.size(); ++i) {
            common << QHash<QString, Json>();
            for (const auto &venue : sides.common[i].value.list()) common.last().insert(identity(venue), venue);
        }
        Sides venue{{}, mine, theirs};
        for (qsizetype i = 0; i < common.size(); ++i)
            venue.common.append({common[i].value(identity(mine)), sides.common[i].origin});
        return isNothing(venue.common.last().value) ? theirs : joinVenue(venue);
    };
    Json::List joined = unionOf(sides.mine.list(), sides.theirs.list(), identity, joinBoth);
    joined.removeIf([&gone](const Json &venue) { return gone.contains(venueKey(venue)); });
    return joined;
}

} // namespace

bool sameContent(const Json &a, const Json &b) {
    if (isNothing(a) || isNothing(b)) return isNothing(a) && isNothing(b);
    if (a.isList() && b.isList())
        return std::equal(a.list().begin(), a.list().end(), b.list().begin(), b.list().end(), &sameContent);
    if (!a.isMap() || !b.isMap()) return a == b;
    const auto coveredBy = [](const JsonObject &x, const JsonObject &y) {
        return std::all_of(x.begin(), x.end(),
                           [&y](const auto &member) { return sameContent(member.value, y[member.key]); });
    };
    const auto onlyThere = [](const JsonObject &x, const JsonObject &y) {
        return std::any_of(x.begin(), x.end(),
                           [&y](const auto &member) { return !y.contains(member.key) && !isNothing(member.value); });
    };
    return coveredBy(a.map(), b.map()) && !onlyThere(b.map(), a.map());
}

QByteArray contentOf(const Json &value) {
    if (isNothing(value)) return {};
    if (value.isMap()) {
        QMap<QString, QByteArray> members;
        for (const auto &[key, member] : value.map())
            if (!isNothing(member)) members.insert(key, contentOf(member));
        QByteArray content = "{";
        for (auto member = members.begin(); member != members.end(); ++member)
            content += member.key().toUtf8() + ':' + member.value() + ',';
        return content + '}';
    }
    if (!value.isList()) return value.toUtf8();
    QByteArray content = "[";
    for (const auto &element : value.list()) content += contentOf(element) + ',';
    return content + ']';
}

bool sameTour(const JsonObject &a, const JsonObject &b) {
    const QString candidates = "discoveredVenues";
    const auto ordered = [&candidates](JsonObject tour) {
        Json::List venues = tour[candidates].list();
        stableSort(venues, [](const Json &x, const Json &y) { return venueKey(x) < venueKey(y); });
        tour.set(candidates, venues);
        return tour;
    };
    return sameContent(a, b) || sameContent(ordered(a), ordered(b));
}

JsonObject joinTours(const QList<KnownTour> &common, const JsonObject &mine, const JsonObject &theirs) {
    const auto withTheServicesOwn = [&](JsonObject tour) {
        for (const QString key : {"id", "isSummary", "ownerId", "createdAt"})
            tour.set(key, isNothing(theirs[key]) ? mine[key] : theirs[key]);
        return tour;
    };
    if (sameContent(common.last().tour, theirs)) return withTheServicesOwn(mine);
    static const Rules rules{
        .groups = tourGroups,
        .joins =
            {
                {"savedVenues", &joinSavedVenues},
                {"primaryArtistSlugs", &joinTexts},
                {"similarArtistSlugs", &joinTexts},
                {"removedCandidates", &joinTexts},
                {"savedPressReleases", &joinPressReleases},
                {"savedMedia", &joinOutlets},
                {"notes", &joinNotes},
                {"reminders", &joinReminders},
                {"invoices", &joinInvoices},
                {"documents", &joinDocuments},
                {"tourPlan", &joinPlans},
            },
    };
    Sides sides{{}, mine, theirs};
    for (const auto &known : common) sides.common.append({known.tour, known.origin});
    JsonObject joined = joinKeyByKey(sides, rules).map();
    joined.set("discoveredVenues", joinDiscoveredVenues(sides.at("discoveredVenues"), joined[u"savedVenues"].list()));
    return withTheServicesOwn(joined);
}

JsonObject mergeTours(const JsonObject &mine, const JsonObject &theirs) {
    JsonObject merged = theirs;
    const auto unite = [&](const QString &key, Identity identity) {
        const Json::List &here = mine[key].list(), &there = theirs[key].list();
        if (!here.isEmpty()) merged.set(key, unionOf(here, there, identity));
    };
    unite("notes", &noteIdentity);
    unite("primaryArtistSlugs", [](const Json &slug) { return slug.text(); });
    unite("similarArtistSlugs", [](const Json &slug) { return slug.text(); });
    unite("removedCandidates", [](const Json &key) { return key.text(); });
    merged.set("tourPlan", mergePlans(mine[u"tourPlan"].list(), theirs[u"tourPlan"].list()));
    merged.set("discoveredVenues", joinDiscoveredVenues({{}, mine[u"discoveredVenues"], theirs[u"discoveredVenues"]},
                                                        theirs[u"savedVenues"].list()));
    return merged;
}
