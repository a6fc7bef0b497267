#include "features/tours/domain/tour_join.h"

#include "core/values/date_time.h"
#include "core/values/fields.h"
#include "core/values/stable_sort.h"
#include "features/tours/domain/removed_candidates.h"

#include <QHash>
#include <QMap>
#include <QSet>

namespace {

struct KnownValue {
    Json value;
    KnownTour::Origin origin = KnownTour::Theirs;
};

struct Sides { // one thing as each side knows it
    QList<KnownValue> common;
    Json mine, theirs;

    template<class Part> Sides each(Part part) const {
        Sides parts{{}, part(mine), part(theirs)};
        for (const auto &known : common) parts.common.append({part(known.value), known.origin});
        return parts;
    }
    Sides at(const QString &key) const {
        return each([&key](const Json &side) { return side[key]; });
    }
    bool isComing() const {
        return std::any_of(common.begin(), common.end(), [](auto &known) { return known.origin == KnownTour::Coming; });
    }
    QList<KnownValue> known() const;
};

bool isNothing(const Json &value) {
    return value.isNull() || (value.isText() && value.toString().isEmpty()) ||
           (value.isList() && value.list().isEmpty());
}

// What was only coming counts where it has been taken over.
QList<KnownValue> Sides::known() const {
    if (!isComing()) return common;
    QList<KnownValue> known;
    for (const auto &[value, origin] : common)
        if (origin != KnownTour::Coming)
            known.append({value, origin});
        else if (sameContent(value, mine))
            known.append({value, KnownTour::Theirs});
    return known;
}

// How often the latest value came there from here.
int arrivalsOfLast(const QList<KnownValue> &common) {
    int arrivals = 0;
    bool isCounted = false;
    for (const auto &[value, origin] : common) {
        const bool isThere = sameContent(value, common.last().value);
        if (isThere && !isCounted && origin == KnownTour::Ours) ++arrivals;
        isCounted = isThere && (isCounted || origin == KnownTour::Ours);
    }
    return arrivals;
}

// What the other side may have built on: the latest common value and, when that was a change made here, what was there
// before. A change that others have passed on, or that arrived a third time, is known there: whoever then puts back what
// was before it means it.
QList<Json> basesOf(const Sides &sides) {
    const QList<KnownValue> common = sides.known();
    QList<Json> bases{common.last().value};
    qsizetype change = common.size() - 1;
    while (change > 0 && sameContent(common[change].value, common[change - 1].value)) --change;
    const auto isFromThem = [](const KnownValue &known) { return known.origin == KnownTour::Theirs; };
    if (change == 0 || std::any_of(common.begin() + change, common.end(), isFromThem)) return bases;
    if (arrivalsOfLast(common) > 2) return bases;
    for (qsizetype i = 0; i < change; ++i) bases << common[i].value;
    return bases;
}

bool changedByThem(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return std::none_of(bases.begin(), bases.end(), [&](const Json &base) { return sameContent(base, sides.theirs); });
}

bool changedByMe(const Sides &sides) {
    return !sameContent(sides.mine, changedByThem(sides) ? sides.known().last().value : sides.theirs);
}

Json joinAsOneValue(const Sides &sides) { return changedByMe(sides) ? sides.mine : sides.theirs; }

// They have it no more. Whoever removed it may not have known of a change made here.
bool outlivesRemovalThere(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return std::any_of(bases.begin(), bases.end(), [&](const Json &base) { return !sameContent(base, sides.mine); });
}

// Keys whose values make sense only together, and who wins when both sides changed one of them.
struct Group {
    QStringList keys;
    bool theirsWin = false;
};

const QList<Group> tourGroups{
    {{"startDate", "endDate", "selectedDates", "selectionMode", "ruleDays", "ruleFrequency"}},
    {{"artist", "artistId", "artistImageUrl", "artistGenre", "artistBio"}},
};

using Join = Json (*)(const Sides &);

struct Rules {
    QList<Group> groups;
    QHash<QString, Join> joins; // every other key is one value
};

Json only(const QStringList &keys, const Json &map) {
    JsonObject part;
    for (const auto &key : keys)
        if (const auto *value = map.map().find(key)) part.set(key, *value);
    return part;
}

Json joinKeyByKey(const Sides &sides, const Rules &rules) {
    if (sameContent(sides.mine, sides.theirs)) return sides.mine;
    if (!sides.isComing() && !changedByThem(sides)) return sides.mine;
    JsonObject joined = sides.mine.map();
    QSet<QString> done;
    const auto take = [&](const QString &key, const Json &from) {
        if (const auto *value = from.map().find(key))
            joined.set(key, *value);
        else
            joined.remove(key);
    };
    for (const auto &group : rules.groups) {
        const Sides values = sides.each([&group](const Json &side) { return only(group.keys, side); });
        const bool fromThem = group.theirsWin ? changedByThem(values) : !changedByMe(values);
        for (const auto &key : group.keys) take(key, fromThem ? sides.theirs : sides.mine);
        done.unite(QSet<QString>(group.keys.begin(), group.keys.end()));
    }
    const auto joinKey = [&](const QString &key) {
        if (done.contains(key)) return;
        const Sides values = sides.at(key);
        if (const auto join = rules.joins.value(key))
            joined.set(key, join(values));
        else if (!changedByMe(values))
            take(key, sides.theirs);
    };
    for (const auto &member : sides.mine.map()) joinKey(member.key);
    for (const auto &member : sides.theirs.map())
        if (!sides.mine.map().contains(member.key)) joinKey(member.key);
    return joined;
}

// Null when it is removed.
Json joinRecord(const Sides &sides, Join joinBoth) {
    if (isNothing(sides.mine)) return changedByThem(sides) ? sides.theirs : Json();
    if (isNothing(sides.theirs)) return outlivesRemovalThere(sides) ? sides.mine : Json();
    return joinBoth(sides);
}

// Of what is known to stay.
Json joinIfBoth(const Sides &sides, Join joinBoth) {
    if (sides.mine.isNull()) return sides.theirs;
    return sides.theirs.isNull() ? sides.mine : joinBoth(sides);
}

// ---- lists whose elements are found again by an identity ----

struct Names { // of the elements of one list, as each side knows it
    QList<QStringList> common;
    QStringList mine, theirs;
};

using Identity = QString (*)(const Json &element); // empty when there is none

// Elements without an identity, or with one that occurs twice on any side, are told apart by their content: whoever
// changes such a one removes it and adds another.
Names namesOf(const Sides &sides, Identity identity) {
    const auto identities = [identity](const Json &list) {
        QStringList found;
        for (const auto &element : list.list()) found << identity(element);
        return found;
    };
    Names names{{}, identities(sides.mine), identities(sides.theirs)};
    for (const auto &known : sides.common) names.common << identities(known.value);

    QSet<QString> unclear{QString()};
    const auto findTwins = [&unclear](QStringList found) {
        std::sort(found.begin(), found.end());
        for (qsizetype i = 1; i < found.size(); ++i)
            if (found[i] == found[i - 1]) unclear.insert(found[i]);
    };
    const auto clear = [&unclear](QStringList &found, const Json::List &elements) {
        QHash<QString, int> count;
        for (qsizetype i = 0; i < found.size(); ++i) {
            if (!unclear.contains(found[i])) continue;
            found[i] += '\n' + QString::fromUtf8(contentOf(elements[i]));
            if (const int before = count[found[i]]++) found[i] += '\n' + QString::number(before);
        }
    };
    findTwins(names.mine);
    findTwins(names.theirs);
    for (const auto &found : names.common) findTwins(found);
    clear(names.mine, sides.mine.list());
    clear(names.theirs, sides.theirs.list());
    for (qsizetype i = 0; i < names.common.size(); ++i) clear(names.common[i], sides.common[i].value.list());
    return names;
}

QStringList joinOrder(const Sides &sides, const Names &names) {
    const auto asSet = [](const QStringList &some) { return QSet<QString>(some.begin(), some.end()); };
    const QSet<QString> ofBoth = asSet(names.mine) & asSet(names.theirs);
    const auto orderOf = [&ofBoth](QStringList some) {
        some.removeIf([&ofBoth](const QString &name) { return !ofBoth.contains(name); });
        return Json(some);
    };
    Sides order{{}, orderOf(names.mine), orderOf(names.theirs)};
    for (qsizetype i = 0; i < names.common.size(); ++i)
        order.common.append({orderOf(names.common[i]), sides.common[i].origin});

    const bool isMine = changedByMe(order);
    const QStringList &first = isMine ? names.mine : names.theirs, &second = isMine ? names.theirs : names.mine;
    const QSet<QString> placed = asSet(first);
    QHash<QString, QStringList> followers; // what only the second has comes after its neighbour there
    QString neighbour;
    for (const auto &name : second) {
        if (placed.contains(name))
            neighbour = name;
        else
            followers[neighbour] << name;
    }
    QStringList joined = followers.value(QString());
    for (const auto &name : first) joined << name << followers.value(name);
    return joined;
}

QHash<QString, Json> byName(const QStringList &names, const Json &list) {
    QHash<QString, Json> found;
    for (qsizetype i = 0; i < names.size(); ++i) found.insert(names[i], list.list()[i]);
    return found;
}

struct ListRules {
    Join joinElement = nullptr;                                     // both sides have it
    bool (*areTwo)(const Json &mine, const Json &theirs) = nullptr; // of new ones under one identity; both are kept
    const char *ownMember = nullptr;                                // that each machine has for itself
};

Json withMember(const Json &element, const QString &key, const Json &value) {
    if (element.isNull()) return element;
    JsonObject map = element.map();
    map.set(key, value);
    return map;
}

bool isMadeTwice(const Sides &sides) {
    const QList<Json> bases = basesOf(sides);
    return !isNothing(sides.mine) && !isNothing(sides.theirs) && !sameContent(sides.mine, sides.theirs) &&
           changedByThem(sides) && std::any_of(bases.begin(), bases.end(), &isNothing);
}

Json::List joinElements(const Sides &sides, const Names &names, const ListRules &rules) {
    const auto mine = byName(names.mine, sides.mine), theirs = byName(names.theirs, sides.theirs);
    QList<QHash<QString, Json>> common;
    for (qsizetype i = 0; i < names.common.size(); ++i) common << byName(names.common[i], sides.common[i].value);

    Json::List joined;
    for (const auto &name : joinOrder(sides, names)) {
        Sides element{{}, mine.value(name), theirs.value(name)};
        for (qsizetype i = 0; i < common.size(); ++i)
            element.common.append({common[i].value(name), sides.common[i].origin});
        if (rules.areTwo && isMadeTwice(element) && rules.areTwo(element.mine, element.theirs)) {
            joined << element.mine << element.theirs;
            continue;
        }
        const QString own = rules.ownMember;
        if (!own.isEmpty()) element = element.each([&own](const Json &side) { return withMember(side, own, {}); });
        const Json one = joinRecord(element, rules.joinElement);
        if (!one.isNull()) joined << (own.isEmpty() ? one : withMember(one, own, mine.value(name)[own]));
    }
    return joined;
}

Json joinList(const Sides &sides, Identity identity, const ListRules &rules) {
    return joinElements(sides, namesOf(sides, identity), rules);
}

// A repeated one gets a number.
QStringList eachOnce(QStringList names) {
    QHash<QString, int> count;
    for (QString &name : names)
        if (const int before = count[name]++) name += '\n' + QString::number(before);
    return names;
}

QString numberOrNone(const Json &number) { return number.toInteger() == 0 ? QString() : number.text(); }

// ---- the lists of a tour ----

Json joinReminders(const Sides &sides) {
    return joinList(sides, [](const Json &reminder) { return reminder[u"id"].toString(); }, {&joinAsOneValue});
}

Json joinPressReleases(const Sides &sides) {
    return joinList(sides, [](const Json &release) { return numberOrNone(release[u"id"]); }, {&joinAsOneValue});
}

Json joinOutlets(const Sides &sides) {
    const Identity nameAndType = [](const Json &outlet) {
        const QString name = outlet[u"name"].toString();
        return name.isEmpty() ? name : name + '\n' + outlet[u"type"].toString();
    };
    return joinList(sides, nameAndType, {&joinAsOneValue});
}

// Settings of the tour are kept as notes: each machine may have made its own, under the same title.
bool isSetting(const QString &title) {
    static const QSet<QString> titles{"Venue Email Template",   "Media Email Template",    "Contract Email Template",
                                      "Invoice Email Template", "Tour Public Description", "General Notes"};
    return titles.contains(title) || title.startsWith("Wizard ");
}

QString noteIdentity(const Json &note) {
    const QString title = note[u"title"].toString(), id = note[u"id"].toString();
    return isSetting(title) ? "title " + title : id.isEmpty() ? id : "id " + id;
}

Json joinTexts(const Sides &sides) { // in a list without doubles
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
        static const Rules rules{.groups = {{{"title", "content"}}}, .joins = {}};
        return isSetting(note.mine[u"title"].toString()) ? joinKeyByKey(note, rules) : joinAsOneValue(note);
    };
    return joinList(sides, &noteIdentity, {joinNote});
}

Json joinDocuments(const Sides &sides) {
    return joinList(sides, [](const Json &document) { return numberOrNone(document[u"id"]); },
                    {.joinElement = &joinAsOneValue, .ownMember = "uploadedFilePath"});
}

Json joinInvoice(const Sides &invoice) {
    static const Rules rules{.groups = {{{"items", "taxRate", "totalAmount"}}, {{"paid", "issuedStatus"}}},
                             .joins = {}};
    return joinKeyByKey(invoice, rules);
}

Json joinInvoices(const Sides &sides) {
    const auto areTwo = [](const Json &mine, const Json &theirs) {
        return isNothing(mine[u"timestamp"]) || mine[u"timestamp"] != theirs[u"timestamp"];
    };
    const Identity numberAndClient = [](const Json &invoice) { // a number may be given again
        return invoice[u"invoiceNumber"].toString() + '\n' + invoice[u"toName"].toString();
    };
    return joinList(sides, numberAndClient, {&joinInvoice, areTwo});
}

// ---- itineraries ----

// Users let days change places, put other venues on them and write into them, each at a machine of his own. So what is on
// a day goes by the date that it had when both knew the same; it is joined there and put where it has come to.

QString venueOn(const Json &day) { // and what is done there
    return day[u"activity"].toString() + '\n' + day[u"venueName"].toString() + '\n' + day[u"locationName"].toString();
}

QStringList datesOf(const Json::List &days) {
    QStringList dates;
    for (const auto &day : days) dates << day[u"date"].toString();
    return eachOnce(dates);
}

// Finds for each day the date that its content had among the known days: by its note, then by its venue.
class Origins {
public:
    Origins(const Json::List &days, const Json::List &known)
        : days(days), known(known), dates(datesOf(days)), knownDates(datesOf(known)), origins(days.size()) {
        for (qsizetype place = 0; place < known.size(); ++place) left.insert(knownDates[place], place);
        for (qsizetype day = 0; day < days.size(); ++day) dayOn.insert(dates[day], day);
        for (const auto trait : {&noteOn, &venueOn}) {
            eachOpen([&](qsizetype day) {
                const auto place = left.value(dates[day], -1);
                if (place >= 0 && isSame(trait, day, place)) take(day, place);
            });
            findMoved(trait);
        }
        eachOpen([&](qsizetype day) { // another venue in its place
            if (left.contains(dates[day])) take(day, left[dates[day]]);
        });
        eachOpen([&](qsizetype day) { // moved, and another venue
            if (!left.isEmpty() && days.size() == known.size()) take(day, left.first());
        });
        eachOpen([&](qsizetype day) { origins[day] = "new " + dates[day]; });
    }
    QStringList found() const { return origins; }

private:
    using Trait = QString (*)(const Json &day); // empty when it tells nothing

    static QString noteOn(const Json &day) { return day[u"notes"].toString(); }

    void eachOpen(const std::function<void(qsizetype day)> &find) {
        for (qsizetype day = 0; day < days.size(); ++day)
            if (origins[day].isNull()) find(day);
    }
    void take(qsizetype day, qsizetype place) {
        origins[day] = knownDates[place];
        left.remove(knownDates[place]);
    }
    bool isSame(Trait trait, qsizetype day, qsizetype place) const {
        const QString here = trait(days[day]);
        return !here.isEmpty() && here == trait(known[place]);
    }
    // First days that gave their own content for it.
    void findMoved(Trait trait) {
        QMultiHash<QString, qsizetype> places;
        for (const qsizetype place : std::as_const(left)) places.insert(trait(known[place]), place);
        for (const bool isPair : {true, false})
            eachOpen([&](qsizetype day) {
                const bool isNamed = trait == &noteOn || !days[day][u"venueName"].toString().isEmpty();
                const QString what = trait(days[day]);
                const auto here = left.value(dates[day], -1);
                if (what.isEmpty() || (isPair ? here < 0 : !isNamed)) return;
                const auto [first, last] = std::as_const(places).equal_range(what);
                for (auto place = first; place != last && origins[day].isNull(); ++place) {
                    if (!left.contains(knownDates[*place])) continue;
                    const auto other = dayOn.value(knownDates[*place], -1);
                    if (isPair && (other < 0 || !origins[other].isNull() || !isSame(&venueOn, other, here))) continue;
                    take(day, *place);
                    if (isPair) take(other, here);
                }
            });
    }

    const Json::List &days, &known;
    const QStringList dates, knownDates;
    QStringList origins;
    QHash<QString, qsizetype> dayOn;
    QMap<QString, qsizetype> left; // places of the known days by date, until they are found
};

// Three maps: the origin of what is on each date, the number of each date's day, and by origin what is on the day.
Json arranged(const Json::List &days, const Json::List &known) {
    const QStringList dates = datesOf(days), found = Origins(days, known).found();
    JsonObject origins, numbers, contents;
    for (qsizetype i = 0; i < days.size(); ++i) {
        JsonObject content = days[i].map();
        content.remove(u"date");
        content.remove(u"day");
        origins.set(dates[i], found[i]);
        numbers.set(dates[i], days[i][u"day"]);
        contents.set(found[i], content);
    }
    return JsonObject{{"origins", origins}, {"numbers", numbers}, {"contents", contents}};
}

Json joinContent(const Sides &day) {
    static const QStringList price{"agreedPrice", "taxes", "isTaxInclusive"};
    static const Rules atOneVenue{.groups = {{price}}, .joins = {}},
        atTwo{.groups = {{{"activity", "venueName", "locationName", "summary", "confirmed", "publicDescription"}},
                         {price}},
              .joins = {}};
    return joinKeyByKey(day, venueOn(day.mine) == venueOn(day.theirs) ? atOneVenue : atTwo);
}

Json joinDays(const Sides &days) {
    if (!changedByThem(days)) return days.mine;
    if (!changedByMe(days)) return days.theirs;
    const Json::List known = days.known().last().value.list();
    const Sides arrangement = days.each([&known](const Json &side) { return arranged(side.list(), known); });
    const Sides origins = arrangement.at("origins"), numbers = arrangement.at("numbers"),
                contents = arrangement.at("contents");
    const auto placed = [](const JsonObject &origins) {
        QSet<QString> found;
        for (const auto &[date, origin] : origins) found << origin.toString();
        return found;
    };
    JsonObject places = joinKeyByKey(origins, {}).map();
    if (placed(places).size() < places.size()) places = origins.mine.map(); // both moved one and the same
    const QSet<QString> found = placed(places);
    for (const Json &side : {origins.mine, origins.theirs}) // on dates that one side took out of the tour
        for (const auto &[date, origin] : side.map())
            if (!found.contains(origin.toString()) && !places.contains(date) &&
                !joinRecord(contents.at(origin.toString()), &joinContent).isNull())
                places.set(date, origin);

    Json::List joined;
    for (const auto &[date, origin] : places) {
        JsonObject day;
        if (const Json number = joinIfBoth(numbers.at(date), &joinAsOneValue); !number.isNull()) day.set("day", number);
        day.set("date", date.section('\n', 0, 0));
        for (const auto &[key, value] : joinIfBoth(contents.at(origin.toString()), &joinContent).map())
            day.set(key, value);
        joined << day;
    }
    stableSort(joined, [](const Json &a, const Json &b) { return a[u"date"].toString() < b[u"date"].toString(); });
    return joined;
}

Json joinPlan(const Sides &plan) {
    static const Rules rules{.groups = {}, .joins = {{"itinerary", &joinDays}}};
    return joinKeyByKey(plan, rules);
}

QString creationOf(const Json &plan) { return plan[u"createdAt"].toString(); }

bool isLater(const QString &a, const QString &b) {
    const auto x = DateTime::parse(a), y = DateTime::parse(b);
    return x && (!y || x->isAfter(*y));
}

// The last plan is the one in use.
QString planInUse(const Sides &plans) {
    const auto creationOfLast = [](const Json &side) {
        return side.list().isEmpty() ? Json() : Json(creationOf(side.list().last()));
    };
    const Sides last = plans.each(creationOfLast);
    const QString mine = last.mine.toString(), theirs = last.theirs.toString();
    if (changedByMe(last) && changedByThem(last)) return isLater(theirs, mine) ? theirs : mine;
    return joinAsOneValue(last).toString();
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

// A user may accept or unlock the venue's answers, but a newer answer is never lost.
Json joinShow(const Sides &show) {
    static const Rules rules{
        .groups = {{{"status", "venueSubmission"}, true}, {{"activeAdvanceTemplate", "advanceData"}}}, .joins = {}};
    return joinRecord(show, [](const Sides &both) { return joinKeyByKey(both, rules); });
}

// Each side marks and unmarks days.
Json joinFreeDates(const Sides &dates) {
    if (!changedByMe(dates)) return dates.theirs;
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

// Mine in their order, then what only they have; where both have it, theirs, or what `joinBoth` makes of them.
Json::List unionOf(const Json::List &mine, const Json::List &theirs, Identity identity,
                   const std::function<Json(const Json &mine, const Json &theirs)> &joinBoth = {}) {
    Json::List all;
    QHash<QString, qsizetype> places;
    for (const auto &element : mine + theirs) {
        const QString name = identity(element);
        if (const auto place = places.constFind(name); place != places.constEnd()) {
            all[*place] = joinBoth ? joinBoth(all[*place], element) : element;
            continue;
        }
        places.insert(name, all.size());
        all << element;
    }
    return all;
}

// Their keys, which may have come as the JSON text of a list.
Json joinRemovedCandidates(const Sides &sides) {
    if (sides.mine == sides.theirs) return sides.mine; // there may be thousands
    return joinTexts(sides.each([](const Json &side) { return Json(as::list(side).value_or(Json::List())); }));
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
    if (common.last().origin != KnownTour::Coming && sameContent(common.last().tour, theirs))
        return withTheServicesOwn(mine);
    static const Rules rules{
        .groups = tourGroups,
        .joins =
            {
                {"savedVenues", &joinSavedVenues},
                {"primaryArtistSlugs", &joinTexts},
                {"similarArtistSlugs", &joinTexts},
                {removedCandidatesKey, &joinRemovedCandidates},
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
    unite(removedCandidatesKey, [](const Json &key) { return key.text(); });
    unite("tourPlan", &creationOf);
    const Sides plans{{KnownValue()}, mine[u"tourPlan"], theirs[u"tourPlan"]};
    merged.set("tourPlan", withPlanInUse(merged[u"tourPlan"].list(), planInUse(plans)));
    merged.set("discoveredVenues", joinDiscoveredVenues({{}, mine[u"discoveredVenues"], theirs[u"discoveredVenues"]},
                                                        theirs[u"savedVenues"].list()));
    return merged;
}
