#include "features/tours/domain/tour_join.h"

#include "core/values/date_time.h"

#include <QHash>
#include <QSet>

namespace {

// What both sides had in common last, see CommonTour.
template<class T, class Same>
const T &commonOf(const T &kept, const T &sent, const T &theirs, bool hasArrived, Same isSame) {
    if (hasArrived) return isSame(theirs, kept) ? kept : sent;
    return isSame(theirs, sent) ? sent : kept;
}

struct Sides { // one thing as each side knows it
    Json kept, sent, mine, theirs;
    bool hasArrived = false;
    Sides at(const QString &key) const { return {kept[key], sent[key], mine[key], theirs[key], hasArrived}; }
    const Json &common() const { return commonOf(kept, sent, theirs, hasArrived, &sameContent); }
};

bool isNothing(const Json &value) { return value.isNull() || (value.isText() && value.toString().isEmpty()); }

bool changedByMe(const Sides &sides) { return !sameContent(sides.mine, sides.common()); }
bool changedByThem(const Sides &sides) { return !sameContent(sides.theirs, sides.common()); }

Json joinAsOneValue(const Sides &sides) { return changedByMe(sides) ? sides.mine : sides.theirs; }

// Keys whose values make sense only together, and who wins when both sides changed one of them.
struct Group {
    QStringList keys;
    bool theirsWin = false;
};

using Join = Json (*)(const Sides &);

struct Rules {
    QList<Group> groups;
    QHash<QString, Join> joins; // every other key is one value
};

bool anyChanged(const QStringList &keys, const Sides &sides, bool (*changed)(const Sides &)) {
    return std::any_of(keys.begin(), keys.end(), [&](const QString &key) { return changed(sides.at(key)); });
}

JsonObject joinKeyByKey(const Sides &sides, const Rules &rules) {
    QHash<QString, const JsonObject *> grouped;
    for (const auto &group : rules.groups) {
        const bool mine = group.theirsWin ? !anyChanged(group.keys, sides, &changedByThem)
                                          : anyChanged(group.keys, sides, &changedByMe);
        for (const auto &key : group.keys) grouped.insert(key, mine ? &sides.mine.map() : &sides.theirs.map());
    }
    JsonObject joined = sides.mine.map();
    const auto take = [&](const QString &key, const JsonObject &from) {
        if (const auto *value = from.find(key))
            joined.set(key, *value);
        else
            joined.remove(key);
    };
    const auto joinKey = [&](const QString &key) {
        if (const auto *from = grouped.value(key)) return take(key, *from);
        const Sides values = sides.at(key);
        if (const auto join = rules.joins.value(key)) return joined.set(key, join(values));
        if (!changedByMe(values)) take(key, sides.theirs.map());
    };
    for (const auto &member : sides.mine.map()) joinKey(member.key);
    for (const auto &member : sides.theirs.map())
        if (!sides.mine.map().contains(member.key)) joinKey(member.key);
    return joined;
}

// A record that may be missing on any side.
Json joinRecord(const Sides &sides, const Rules &rules) {
    if (isNothing(sides.mine)) return changedByThem(sides) ? sides.theirs : Json();
    if (isNothing(sides.theirs)) return changedByMe(sides) ? sides.mine : Json();
    return joinKeyByKey(sides, rules);
}

// ---- lists whose elements are found again by an identity ----

struct Identities {
    QStringList kept, sent, mine, theirs;
};

bool identify(const QStringList &identities) { // each there, and there once
    return !identities.contains(QString()) &&
           QSet<QString>(identities.begin(), identities.end()).size() == identities.size();
}

bool canBeToldApart(const Identities &identities) {
    return identify(identities.kept) && identify(identities.sent) && identify(identities.mine) &&
           identify(identities.theirs);
}

QStringList orderOf(const QStringList &identities, const QSet<QString> &among) {
    QStringList order;
    for (const auto &identity : identities)
        if (among.contains(identity)) order << identity;
    return order;
}

// The order of the side that changed it; what only the other side has comes after its neighbour there.
QStringList joinOrder(const Identities &identities, bool hasArrived) {
    const auto &[keptOnly, sent, mine, theirs] = identities;
    const QStringList &kept = commonOf(keptOnly, sent, theirs, hasArrived, std::equal_to());
    const QSet<QString> common = QSet<QString>(kept.begin(), kept.end()) & QSet<QString>(mine.begin(), mine.end()) &
                                 QSet<QString>(theirs.begin(), theirs.end());
    const bool orderedByMe = orderOf(mine, common) != orderOf(kept, common);
    QStringList order = orderedByMe ? mine : theirs;
    QSet<QString> placed(order.begin(), order.end());
    QString before;
    for (const auto &identity : orderedByMe ? theirs : mine) {
        if (!placed.contains(identity)) {
            order.insert(before.isNull() ? 0 : order.lastIndexOf(before) + 1, identity);
            placed.insert(identity);
        }
        before = identity;
    }
    return order;
}

QHash<QString, Json> byIdentity(const QStringList &identities, const Json::List &elements) {
    QHash<QString, Json> found;
    for (qsizetype i = 0; i < elements.size(); ++i) found.insert(identities[i], elements[i]);
    return found;
}

struct ListRules {
    Join joinElement = nullptr;   // both sides have it
    bool keepBothNewOnes = false; // made on both sides under one identity
};

Json::List joinElements(const Sides &sides, const Identities &identities, const ListRules &rules) {
    const auto kept = byIdentity(identities.kept, sides.kept.list());
    const auto sent = byIdentity(identities.sent, sides.sent.list());
    const auto mine = byIdentity(identities.mine, sides.mine.list());
    const auto theirs = byIdentity(identities.theirs, sides.theirs.list());
    Json::List joined;
    for (const auto &identity : joinOrder(identities, sides.hasArrived)) {
        const Sides element{kept.value(identity), sent.value(identity), mine.value(identity), theirs.value(identity),
                            sides.hasArrived};
        const bool madeTwice = isNothing(element.common()) && !isNothing(element.mine) && !isNothing(element.theirs);
        if (isNothing(element.mine)) {
            if (changedByThem(element)) joined << element.theirs;
        } else if (isNothing(element.theirs)) {
            if (changedByMe(element)) joined << element.mine;
        } else if (rules.keepBothNewOnes && madeTwice && !sameContent(element.mine, element.theirs)) {
            joined << element.mine << element.theirs;
        } else {
            joined << rules.joinElement(element);
        }
    }
    return joined;
}

using Identity = QString (*)(const Json &element);

QStringList identitiesOf(const Json &list, Identity identity) {
    QStringList identities;
    for (const auto &element : list.list()) identities << identity(element);
    return identities;
}

Json joinList(const Sides &sides, Identity identity, const ListRules &rules) {
    const Identities identities{identitiesOf(sides.kept, identity), identitiesOf(sides.sent, identity),
                                identitiesOf(sides.mine, identity), identitiesOf(sides.theirs, identity)};
    if (!canBeToldApart(identities)) return joinAsOneValue(sides);
    return joinElements(sides, identities, rules);
}

QString numberOrNone(const Json &number) { return number.toInteger() == 0 ? QString() : number.text(); }
QString textOrNone(const QString &text) { return text.isEmpty() ? QString() : text; }

// ---- the lists of a tour ----

const Rules invoiceRules{.groups = {{{"items", "taxRate", "totalAmount"}}, {{"paid", "issuedStatus"}}}};
const Rules dayRules{.groups = {{{"agreedPrice", "taxes", "isTaxInclusive"}}}};

Json joinReminders(const Sides &sides) {
    return joinList(sides, [](const Json &reminder) { return textOrNone(reminder[u"id"].text()); }, {&joinAsOneValue});
}

Json joinPressReleases(const Sides &sides) {
    return joinList(sides, [](const Json &release) { return numberOrNone(release[u"id"]); }, {&joinAsOneValue});
}

Json joinOutlets(const Sides &sides) {
    const Identity nameAndType = [](const Json &outlet) {
        const QString name = outlet[u"name"].toString(), type = outlet[u"type"].toString();
        return name.isEmpty() ? QString() : name + '\n' + type;
    };
    return joinList(sides, nameAndType, {&joinAsOneValue});
}

// Settings of the tour are kept as notes: each machine may have made its own, under the same title.
bool isSetting(const QString &title) {
    static const QSet<QString> titles{"Venue Email Template",   "Media Email Template",    "Contract Email Template",
                                      "Invoice Email Template", "Tour Public Description", "General Notes"};
    return titles.contains(title) || title.startsWith("Wizard ");
}

Json joinNotes(const Sides &sides) {
    const Identity titleOrId = [](const Json &note) {
        const QString title = note[u"title"].toString();
        return isSetting(title)                   ? "title " + title
               : note[u"id"].toString().isEmpty() ? QString()
                                                  : "id " + note[u"id"].toString();
    };
    const Join joinNote = [](const Sides &note) {
        static const Rules rules{.groups = {{{"title", "content"}}}};
        return isSetting(note.mine[u"title"].toString()) ? Json(joinKeyByKey(note, rules)) : joinAsOneValue(note);
    };
    return joinList(sides, titleOrId, {joinNote});
}

Json joinDocuments(const Sides &sides) {
    const Join joinDocument = [](const Sides &document) {
        const auto withoutPath = [](const Json &side) {
            JsonObject map = side.map();
            map.set("uploadedFilePath", {});
            return Json(map);
        };
        JsonObject joined =
            joinAsOneValue({withoutPath(document.kept), withoutPath(document.sent), withoutPath(document.mine),
                            withoutPath(document.theirs), document.hasArrived})
                .map();
        joined.set("uploadedFilePath",
                   document.mine[u"uploadedFilePath"]); // each machine has the file in its own place
        return Json(joined);
    };
    return joinList(sides, [](const Json &document) { return numberOrNone(document[u"id"]); }, {joinDocument});
}

Json joinInvoices(const Sides &sides) {
    const Join joinInvoice = [](const Sides &invoice) { return Json(joinKeyByKey(invoice, invoiceRules)); };
    return joinList(sides, [](const Json &invoice) { return textOrNone(invoice[u"invoiceNumber"].toString()); },
                    {joinInvoice, true});
}

// ---- itineraries ----

bool sameDays(const Json::List &a, const Json::List &b) {
    const auto sameDay = [](const Json &x, const Json &y) {
        return x[u"date"] == y[u"date"] && x[u"venueName"] == y[u"venueName"] &&
               x[u"locationName"] == y[u"locationName"];
    };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), sameDay);
}

Json joinDays(const Sides &days) {
    Json::List joined;
    for (qsizetype i = 0; i < days.mine.list().size(); ++i)
        joined << joinKeyByKey(
            {days.kept.list()[i], days.sent.list()[i], days.mine.list()[i], days.theirs.list()[i], days.hasArrived},
            dayRules);
    return joined;
}

Json joinPlan(const Sides &plan) {
    Sides days = plan.at("itinerary");
    if (!sameDays(days.sent.list(), days.kept.list())) {
        const bool arrived = sameDays(days.theirs.list(), days.sent.list());
        (arrived ? days.kept : days.sent) = arrived ? days.sent : days.kept;
    }
    if (!sameDays(days.mine.list(), days.kept.list()) || !sameDays(days.theirs.list(), days.kept.list()))
        return joinAsOneValue(plan);
    JsonObject joined = joinKeyByKey(plan, {});
    if (days.mine.isList()) joined.set("itinerary", joinDays(days));
    return joined;
}

QString creationOf(const Json &plan) { return textOrNone(plan[u"createdAt"].toString()); }

QString creationOfLast(const Json &plans) {
    return plans.list().isEmpty() ? QString() : creationOf(plans.list().last());
}

bool isLater(const QString &a, const QString &b) {
    const auto x = DateTime::parse(a), y = DateTime::parse(b);
    return x && (!y || x->isAfter(*y));
}

// The last plan is the one in use.
QString planInUse(const Sides &plans) {
    const QString mine = creationOfLast(plans.mine), theirs = creationOfLast(plans.theirs);
    const QString kept =
        commonOf(creationOfLast(plans.kept), creationOfLast(plans.sent), theirs, plans.hasArrived, std::equal_to());
    if (mine == kept) return theirs;
    if (theirs == kept) return mine;
    return isLater(theirs, mine) ? theirs : mine;
}

Json::List withPlanInUse(Json::List plans, const QString &creation) {
    const auto inUse =
        std::find_if(plans.begin(), plans.end(), [&](const Json &plan) { return creationOf(plan) == creation; });
    if (inUse != plans.end()) std::rotate(inUse, inUse + 1, plans.end());
    return plans;
}

Json joinPlans(const Sides &sides) {
    return withPlanInUse(joinList(sides, &creationOf, {&joinPlan}).list(), planInUse(sides));
}

// ---- venues ----

const Group advanceAnswers{{"status", "venueSubmission"}, true};

Json joinShow(const Sides &show) {
    static const Rules rules{.groups = {advanceAnswers, {{"activeAdvanceTemplate", "advanceData"}}}};
    return joinRecord(show, rules);
}

Json joinVenue(const Sides &venue) {
    static const Rules rules{
        .groups = {{{"latitude", "longitude"}}, {{"capacity", "isCapacityConfident"}}},
        .joins = {{"confirmedSchedule", &joinShow}},
    };
    return joinKeyByKey(venue, rules);
}

QString venueKey(const Json &venue) {
    const QString id = venue[u"venueId"].toString();
    return id.isEmpty() ? venue[u"venueName"].toString() + "-" + venue[u"location"].toString() : "id-" + id;
}

QString advanceToken(const Json &venue) { return textOrNone(venue[u"confirmedSchedule"][u"advanceToken"].toString()); }

QString nameAndPlace(const Json &venue) {
    return venue[u"venueName"].toString().trimmed().toLower() + '\n' +
           venue[u"location"].toString().trimmed().toLower();
}

// Names each venue as it is named in `known`, also when its key changed there: by its advance token, else by name and
// place.
QStringList namedAsIn(const Json::List &known, const QStringList &names, const Json::List &venues) {
    QStringList found;
    QSet<QString> taken;
    for (const auto &venue : venues) {
        const QString key = venueKey(venue);
        found << (names.contains(key) ? key : QString());
        taken.insert(found.last());
    }
    for (const Identity trait : {Identity(&advanceToken), Identity(&nameAndPlace)}) {
        QHash<QString, QString> owners;
        for (qsizetype i = known.size() - 1; i >= 0; --i)
            if (!taken.contains(names[i])) owners.insert(trait(known[i]), names[i]);
        owners.remove(QString());
        for (qsizetype i = 0; i < venues.size(); ++i)
            if (found[i].isNull() && owners.contains(trait(venues[i]))) {
                found[i] = owners.take(trait(venues[i]));
                taken.insert(found[i]);
            }
    }
    for (qsizetype i = 0; i < venues.size(); ++i)
        if (found[i].isNull()) found[i] = venueKey(venues[i]);
    return found;
}

Identities identitiesOfVenues(const Sides &sides) {
    Identities identities;
    identities.mine = identitiesOf(sides.mine, &venueKey);
    identities.theirs = namedAsIn(sides.mine.list(), identities.mine, sides.theirs.list());
    const Json::List known = sides.mine.list() + sides.theirs.list();
    identities.kept = namedAsIn(known, identities.mine + identities.theirs, sides.kept.list());
    identities.sent = namedAsIn(known, identities.mine + identities.theirs, sides.sent.list());
    return identities;
}

// The list as it is here, with the answers that venues gave on the web service.
Json withTheirAnswers(const Sides &sides, const Identities &identities) {
    const auto kept = byIdentity(identities.kept, sides.kept.list()),
               sent = byIdentity(identities.sent, sides.sent.list());
    const auto theirs = byIdentity(identities.theirs, sides.theirs.list());
    Json::List venues = sides.mine.list();
    for (qsizetype i = 0; i < venues.size(); ++i) {
        const QString name = identities.mine[i];
        const Sides shows =
            Sides{kept.value(name), sent.value(name), venues[i], theirs.value(name), sides.hasArrived}.at(
                "confirmedSchedule");
        if (!shows.mine.isMap() || !shows.theirs.isMap() || !anyChanged(advanceAnswers.keys, shows, &changedByThem))
            continue;
        JsonObject venue = venues[i].map(), joined = shows.mine.map();
        for (const auto &key : advanceAnswers.keys) joined.set(key, shows.theirs[key]);
        venue.set("confirmedSchedule", joined);
        venues[i] = venue;
    }
    return venues;
}

Json joinSavedVenues(const Sides &sides) {
    const Identities identities = identitiesOfVenues(sides);
    if (canBeToldApart(identities)) return joinElements(sides, identities, {&joinVenue});
    return changedByMe(sides) ? withTheirAnswers(sides, identities) : sides.theirs;
}

// Mine in their order, then what only they have; where both have it, theirs.
Json::List unionOf(const Json::List &mine, const Json::List &theirs, Identity identity) {
    Json::List all;
    QHash<QString, qsizetype> places;
    for (const auto &element : mine + theirs) {
        const QString name = identity(element);
        if (const auto place = places.constFind(name); place != places.constEnd()) {
            all[*place] = element;
            continue;
        }
        places.insert(name, all.size());
        all << element;
    }
    return all;
}

// Candidates are only ever found: all of both sides, except those that have been saved since.
Json::List joinDiscoveredVenues(const Json::List &mine, const Json::List &theirs, const Json::List &saved) {
    QSet<QString> gone;
    for (const auto &venue : saved) gone.insert(venueKey(venue));
    Json::List joined = unionOf(mine, theirs, [](const Json &venue) {
        return venue[u"venueName"].toString() + "-" + venue[u"location"].toString();
    });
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

JsonObject joinTours(const CommonTour &common, const JsonObject &mine, const JsonObject &theirs) {
    static const Rules rules{
        .groups =
            {
                {{"startDate", "endDate", "selectedDates", "selectionMode", "ruleDays", "ruleFrequency"}},
                {{"artist", "artistId", "artistImageUrl", "artistGenre", "artistBio"}},
            },
        .joins =
            {
                {"savedVenues", &joinSavedVenues},
                {"savedPressReleases", &joinPressReleases},
                {"savedMedia", &joinOutlets},
                {"notes", &joinNotes},
                {"reminders", &joinReminders},
                {"invoices", &joinInvoices},
                {"documents", &joinDocuments},
                {"tourPlan", &joinPlans},
            },
    };
    JsonObject joined = joinKeyByKey(
        {common.kept, common.sent.isEmpty() ? common.kept : common.sent, mine, theirs, common.sentHasArrived}, rules);
    joined.set("discoveredVenues",
               joinDiscoveredVenues(mine[u"discoveredVenues"].list(), theirs[u"discoveredVenues"].list(),
                                    joined[u"savedVenues"].list()));
    for (const QString key : {"id", "isSummary", "ownerId", "createdAt"}) // the web service's own
        joined.set(key, isNothing(theirs[key]) ? mine[key] : theirs[key]);
    return joined;
}

JsonObject mergeTours(const JsonObject &mine, const JsonObject &theirs) {
    const auto listsOf = [&](const QString &key) { return std::pair(mine[key].list(), theirs[key].list()); };
    JsonObject merged = theirs;
    const auto unite = [&](const QString &key, Identity identity) {
        const auto [here, there] = listsOf(key);
        if (!here.isEmpty()) merged.set(key, unionOf(here, there, identity));
    };
    unite("notes", [](const Json &note) {
        return isSetting(note[u"title"].toString()) ? note[u"title"].toString() : note[u"id"].toString();
    });
    unite("primaryArtistSlugs", [](const Json &slug) { return slug.text(); });
    unite("similarArtistSlugs", [](const Json &slug) { return slug.text(); });
    unite("tourPlan", &creationOf);
    merged.set("tourPlan",
               withPlanInUse(merged[u"tourPlan"].list(), planInUse({{}, {}, mine[u"tourPlan"], theirs[u"tourPlan"]})));
    merged.set("discoveredVenues",
               joinDiscoveredVenues(mine[u"discoveredVenues"].list(), theirs[u"discoveredVenues"].list(),
                                    theirs[u"savedVenues"].list()));
    return merged;
}
