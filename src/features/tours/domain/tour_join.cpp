#include "features/tours/domain/tour_join.h"

#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary_join.h"
#include "features/tours/domain/list_join.h"
#include "features/tours/domain/paper_join.h"
#include "features/tours/domain/venue_join.h"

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

Json joinOutlet(const Sides &outlet) {
    const bool areAddressed = !isNothing(outlet.mine[u"email"]) && !isNothing(outlet.theirs[u"email"]);
    Rules rules;
    if (areAddressed) // a name greets whom the address belongs to
        rules.groups << Group{{"email", "contactFirstName", "contactLastName"}};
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

} // namespace

bool sameTour(const JsonObject &a, const JsonObject &b) {
    const QString candidates = "discoveredVenues";
    const auto rest = [&candidates](JsonObject tour) {
        tour.remove(candidates);
        return tour;
    };
    const auto ordered = [](Json::List venues) {
        stableSort(venues, [](const Json &x, const Json &y) { return venueKey(x) < venueKey(y); });
        return Json(venues);
    };
    if (!sameContent(rest(a), rest(b))) return false;
    const Json &mine = a[candidates], &theirs = b[candidates];
    return sameContent(mine, theirs) || sameContent(ordered(mine.list()), ordered(theirs.list()));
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
    Sides sides({}, mine, theirs);
    for (const auto &[tour, origin] : common) sides.common.values.append({tour, origin});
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
