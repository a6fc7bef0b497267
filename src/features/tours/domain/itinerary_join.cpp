#include "features/tours/domain/itinerary_join.h"

#include "core/values/date_time.h"
#include "core/values/stable_sort.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/list_join.h"
#include "features/tours/domain/venue_names.h"

#include <QMap>
#include <QSet>

namespace {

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

// The usual text of a fee names the date, so it goes along with its show.
bool moveFeeText(JsonObject &content, const QString &from, const QString &to) {
    if (from == to) return false;
    const auto before = DateTime::parse(from.section('\n', 0, 0)), now = DateTime::parse(to.section('\n', 0, 0));
    if (!before || !now || content[u"pricingDescription"].toString() != usualFeeText(*before)) return false;
    content.set("pricingDescription", usualFeeText(*now));
    return true;
}

// Three maps: the origin of what is on each date, the number of each date's day, and by origin what is on the day.
Json arranged(const Json::List &days, const Json::List &known) {
    const QStringList dates = datesOf(days), found = Origins(days, known).found();
    JsonObject origins, numbers, contents;
    for (qsizetype i = 0; i < days.size(); ++i) {
        JsonObject content = days[i].map();
        content.remove(u"date");
        content.remove(u"day");
        if (moveFeeText(content, dates[i], found[i])) content.set("isFeeMoved", true); // else it seems unchanged
        origins.set(dates[i], found[i]);
        numbers.set(dates[i], days[i][u"day"]);
        contents.set(found[i], content);
    }
    return JsonObject{{"origins", origins}, {"numbers", numbers}, {"contents", contents}};
}

bool isSameShow(const Json &a, const Json &b) {
    if (venueOn(a) == venueOn(b)) return true;
    return a[u"activity"] == b[u"activity"] &&
           isSameVenue(ItineraryItem::fromMap(a), b[u"venueName"].toString(), b[u"locationName"].toString());
}

// The day with the fee of the side whose venue it has: each side has agreed on one with its own.
Json withItsFee(JsonObject day, const Json &mine, const Json &theirs) {
    const Json &its = venueOn(day) == venueOn(mine) ? mine : theirs;
    for (const char *key : {"agreedPrice", "isTaxInclusive", "pricingDescription"}) copyMember(key, its, day);
    return day;
}

Json joinContent(const Sides &day) {
    static const Group fee{{"agreedPrice", "isTaxInclusive"}}, // with the tax in it, or without
        show{{"activity", "venueName", "locationName", "summary", "confirmed", "publicDescription"}};
    const auto hasFee = [](const Json &side) { return !side[u"agreedPrice"].isNull(); };
    Rules rules{.groups = {}, .joins = {{"notes", &joinLines}}};
    if (venueOn(day.mine) != venueOn(day.theirs)) rules.groups << show;
    if (hasFee(day.mine) && hasFee(day.theirs)) rules.groups << fee;
    const Json joined = joinKeyByKey(day, rules);
    return isSameShow(day.mine, day.theirs) ? joined : withItsFee(joined.map(), day.mine, day.theirs);
}

// Joins something that is known to stay, also where one side lacks it.
Json joinIfBoth(const Sides &sides, Join joinBoth) {
    if (sides.mine.isNull()) return sides.theirs;
    return sides.theirs.isNull() ? sides.mine : joinBoth(sides);
}

QSet<QString> originsIn(const JsonObject &places) {
    QSet<QString> origins;
    for (const auto &[date, origin] : places) origins << origin.toString();
    return origins;
}

// For each date, from which date its content was moved there.
JsonObject joinPlaces(const Sides &origins, const Sides &contents) {
    JsonObject places = joinKeyByKey(origins, {}).map();
    if (originsIn(places).size() < places.size()) places = origins.mine.map(); // both moved one and the same
    const QSet<QString> placed = originsIn(places);
    for (const Json &side : {origins.mine, origins.theirs}) // on dates that one side took out of the tour
        for (const auto &[date, origin] : side.map())
            if (!placed.contains(origin.toString()) && !places.contains(date) &&
                !joinRecord(contents.at(origin.toString()), &joinContent).isNull())
                places.set(date, origin);
    return places;
}

Json joinDays(const Sides &days) {
    if (!changedByThem(days)) return days.mine;
    if (!mayBeChangedByMe(days)) return days.theirs;
    const Json::List known = days.common.latest().list();
    const Sides arrangement = days.each([&known](const Json &side) { return arranged(side.list(), known); });
    const Sides numbers = arrangement.at("numbers"), contents = arrangement.at("contents");
    Json::List joined;
    for (const auto &[date, origin] : joinPlaces(arrangement.at("origins"), contents)) {
        JsonObject day;
        if (const Json number = joinIfBoth(numbers.at(date), &joinAsOneValue); !number.isNull()) day.set("day", number);
        day.set("date", date.section('\n', 0, 0));
        for (const auto &[key, value] : joinIfBoth(contents.at(origin.toString()), &joinContent).map())
            day.set(key, value);
        day.remove(u"isFeeMoved");
        moveFeeText(day, origin.toString(), date);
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

// By the texts, which are the same in every zone: all machines come to the same plan.
bool isLater(const QString &a, const QString &b) {
    const auto x = DateTime::parse(a), y = DateTime::parse(b);
    return x && (!y || x->toIso() > y->toIso());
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

} // namespace

Json joinPlans(const Sides &sides) {
    return withPlanInUse(joinList(sides, &creationOf, {&joinPlan}).list(), planInUse(sides));
}

Json::List mergePlans(const Json::List &mine, const Json::List &theirs) {
    const Json::List all = mine.isEmpty() ? theirs : unionOf(mine, theirs, &creationOf);
    return withPlanInUse(all, planInUse({Json(), mine, theirs}));
}
