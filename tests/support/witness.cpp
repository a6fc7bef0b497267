#include "support/witness.h"

#include <chrono>

namespace {

// Within this time a client can't tell whether somebody who removed a record had seen its last change.
constexpr std::chrono::seconds undecided(25);

QString textOf(const Json &value) {
    if (value.isNull()) return {};
    if (value.isMap()) {
        QStringList members;
        for (const auto &[key, member] : value.map())
            if (const QString text = textOf(member); !text.isEmpty()) members << key + ": " + text;
        members.sort();
        return '{' + members.join(", ") + '}';
    }
    if (!value.isList()) return value.text();
    QStringList elements;
    for (const auto &element : value.list()) elements << textOf(element);
    return '[' + elements.join(", ") + ']';
}

using Groups = QMap<QString, QString>; // of keys that are joined together

Groups grouped(const QMap<QString, QStringList> &groups) {
    Groups names;
    for (auto group = groups.begin(); group != groups.end(); ++group)
        for (const auto &key : group.value()) names.insert(key, group.key());
    return names;
}

const Groups tourGroups =
    grouped({{"dates", {"startDate", "endDate", "selectedDates", "selectionMode", "ruleDays", "ruleFrequency"}},
             {"artist", {"artist", "artistId", "artistImageUrl", "artistGenre", "artistBio"}}});
const Groups venueGroups =
    grouped({{"coordinates", {"latitude", "longitude"}}, {"capacity", {"capacity", "isCapacityConfident"}}});
const Groups showGroups =
    grouped({{"answers", {"status", "venueSubmission"}}, {"template", {"activeAdvanceTemplate", "advanceData"}}});
const Groups invoiceGroups = grouped({{"payment", {"paid", "issuedStatus"}}});

const QStringList textsOfLines{"content", "notes", "technicalNotes"};

bool isList(const Json &value) { // of things that are joined singly
    return value.isList() &&
           std::ranges::all_of(value.list(), [](const Json &element) { return element.isMap() || element.isText(); });
}

// What isn't a field of the tour itself, or is the web service's own.
const QStringList otherThanFields{"id",        "isSummary",         "ownerId",     "createdAt",
                                  "notes",     "discoveredVenues",  "savedVenues", "savedPressReleases",
                                  "reminders", "savedMedia",        "invoices",    "documents",
                                  "tourPlan",  "primaryArtistSlugs"};

QMap<QString, QString> fieldsOf(const JsonObject &map, const Groups &groups) {
    QMap<QString, QString> fields;
    for (const auto &[key, value] : map) fields[groups.value(key, key)] += textOf(value) + "; ";
    return fields;
}

bool isPartOf(const QString &record, const QString &part) { return part == record || part.startsWith(record + ' '); }

QStringList namesIn(const JsonObject &tour, const QString &list) {
    QStringList names;
    for (const auto &element : tour[list].list()) names << element[list == "savedVenues" ? u"venueId" : u"id"].text();
    return names;
}

QStringList only(QStringList names, const QStringList &others) {
    names.removeIf([&others](const QString &name) { return !others.contains(name); });
    return names;
}

bool isSetting(const QString &title) { return title.startsWith("Wizard ") || title.endsWith(" Template"); }

} // namespace

Witness::Contents Witness::contentsOf(const JsonObject &tour) {
    Contents contents;
    const QString id = tour[u"id"].text();
    const auto add = [&](const QString &record, const QMap<QString, QString> &fields) {
        for (auto field = fields.begin(); field != fields.end(); ++field)
            contents.emplace(Thing{id, record, field.key()}, field.value());
    };
    // Each element of its lists and each line of its texts is a record of its own.
    const std::function<void(const QString &, const JsonObject &, const Groups &)> addRecord =
        [&](const QString &record, const JsonObject &map, const Groups &groups) {
            JsonObject fields = map;
            for (const auto &[key, value] : map) {
                const QString part = record + ' ' + key + ' ';
                if (isList(value)) {
                    for (const Json &element : value.list()) {
                        const QString name = element[element[u"id"].isNull() ? u"description" : u"id"].text();
                        if (element.isMap())
                            addRecord(part + name, element.map(), {});
                        else
                            contents.emplace(Thing{id, part + element.text(), "text"}, element.text());
                    }
                } else if (textsOfLines.contains(key)) {
                    for (const QString &line : value.toString().split('\n', Qt::SkipEmptyParts))
                        contents.emplace(Thing{id, part + line, "line"}, line);
                } else if (key == "formData") {
                    addRecord(part, value.map(), {});
                } else {
                    continue;
                }
                fields.remove(key);
            }
            add(record, fieldsOf(fields, groups));
        };
    const auto addAll = [&](QStringView list, const QString &kind, auto identity) {
        for (const auto &element : tour[list].list()) {
            JsonObject map = element.map();
            map.remove(u"uploadedFilePath");
            addRecord(kind + ' ' + identity(map), map, {});
        }
    };
    JsonObject fields = tour;
    for (const auto &key : otherThanFields) fields.remove(key);
    add("tour", fieldsOf(fields, tourGroups));
    for (const Json &slug : tour[u"primaryArtistSlugs"].list())
        contents.emplace(Thing{id, "artist " + slug.text(), "slug"}, slug.text());
    for (const auto &venue : tour[u"savedVenues"].list()) {
        const QString record = "venue " + venue[u"venueId"].text();
        JsonObject map = venue.map();
        map.remove(u"confirmedSchedule");
        for (const QString list : {"declinedDates", "availableDates"}) { // a date is in one of them
            for (const Json &date : map[list].list())
                contents.emplace(Thing{id, record + " date " + date.text(), "state"}, list);
            map.remove(list);
        }
        addRecord(record, map, venueGroups);
        if (venue[u"confirmedSchedule"].isMap())
            addRecord(record + " show", venue[u"confirmedSchedule"].map(), showGroups);
    }
    for (const auto &invoice : tour[u"invoices"].list()) {
        JsonObject map = invoice.map();
        map.remove(u"totalAmount"); // follows from the others
        addRecord("invoice " + invoice[u"invoiceNumber"].text() + ' ' + invoice[u"toName"].text(), map, invoiceGroups);
    }
    for (const auto &plan : tour[u"tourPlan"].list()) {
        const QString record = "plan " + plan[u"createdAt"].text();
        QString days;
        QMap<QString, QString> fields{{"rationale", plan[u"rationale"].text()}};
        for (const auto &day : plan[u"itinerary"].list()) {
            const QString date = day[u"date"].text();
            days += date + "; ";
            for (const QString &line : day[u"notes"].toString().split('\n', Qt::SkipEmptyParts))
                contents.emplace(Thing{id, record, "day " + date}, line);
            fields["venue of " + date] = day[u"venueName"].text() + ' ' + day[u"locationName"].text();
        }
        fields["days"] = days;
        add(record, fields);
    }
    if (!tour[u"tourPlan"].list().isEmpty())
        contents.emplace(Thing{id, "tour", "plan in use"}, tour[u"tourPlan"].list().last()[u"createdAt"].text());
    const auto byId = [](const JsonObject &map) { return map[u"id"].text(); };
    addAll(u"reminders", "reminder", byId);
    addAll(u"documents", "document", byId);
    addAll(u"savedPressReleases", "press release", byId);
    addAll(u"savedMedia", "outlet", [](const JsonObject &map) { return map[u"name"].text(); });
    for (const auto &note : tour[u"notes"].list()) {
        const QString title = note[u"title"].text();
        if (isSetting(title))
            contents.emplace(Thing{id, "setting " + title, "content"}, note[u"content"].text());
        else
            addRecord("note " + note[u"id"].text(), note.map(), {});
    }
    return contents;
}

bool Witness::has(const Contents &contents, const QString &tour, const QString &record) {
    const auto next = contents.lower_bound({tour, record, {}});
    return next != contents.end() && next->first.tour == tour && next->first.record == record;
}

const QList<int> &Witness::versionsOf(const Thing &thing, const QString &text) const {
    static const QList<int> none;
    const auto found = numbers.find({thing, text});
    return found == numbers.end() ? none : found->second;
}

bool Witness::knows(const QSet<int> &seen, const Version &version) const {
    const auto &same = versionsOf(version.thing, version.text);
    return std::any_of(same.begin(), same.end(), [&seen](int number) { return seen.contains(number); });
}

void Witness::sees(const QString &who, const JsonObject &tour) {
    QSet<int> &all = known[{who, tour[u"id"].text()}];
    for (const auto &[thing, text] : contentsOf(tour)) {
        const auto &same = versionsOf(thing, text);
        if (same.isEmpty() || knows(all, versions[same.first()])) continue;
        all.insert(same.first());
        if (same.size() == 1) all.unite(versions[same.first()].seen);
    }
}

void Witness::forgets(const QString &who) {
    known.removeIf([&who](const auto &seen) { return seen.key().first == who; });
}

int Witness::changes(const QString &who, const JsonObject &before, const JsonObject &after, const DateTime &now) {
    sees(who, before);
    QSet<int> &all = known[{who, after[u"id"].text()}];
    const QSet<int> seen = all;
    const Contents old = contentsOf(before), changed = contentsOf(after);
    ++lastChange;
    for (const auto &[thing, text] : changed) {
        const auto [first, last] = old.equal_range(thing);
        if (std::any_of(first, last, [&text](const auto &entry) { return entry.second == text; })) continue;
        numbers[{thing, text}].append(int(versions.size()));
        all.insert(int(versions.size()));
        versions.append({thing, text, who, seen, lastChange, now});
    }
    QString removed; // its parts follow it
    for (const auto &[thing, text] : old) {
        if (has(changed, thing.tour, thing.record) || (!removed.isEmpty() && isPartOf(removed, thing.record))) continue;
        removed = thing.record;
        removals.append({thing.tour, removed, who, seen, lastChange, now});
    }
    compareOrders(who, before, after);
    return lastChange;
}

void Witness::compareOrders(const QString &who, const JsonObject &before, const JsonObject &after) {
    for (const QString list : {"savedVenues", "notes", "documents"}) {
        const QStringList old = namesIn(before, list), now = namesIn(after, list);
        for (const QString &name : old)
            if (!now.contains(name)) removedNames.insert(name);
        if (only(old, now) != only(now, old)) orders.append({after[u"id"].text(), list, who, now, lastChange});
    }
}

// Where only one of them ever moved something, it is where they put it.
QString Witness::faultOf(const Order &order, const JsonObject &tour) const {
    for (const Order &other : orders)
        if (other.tour == order.tour && other.list == order.list)
            if (other.who != order.who || other.change > order.change) return {};
    QStringList names = order.names;
    names.removeIf([this](const QString &name) { return removedNames.contains(name); });
    const QStringList now = namesIn(tour, order.list);
    if (only(now, names) == only(names, now)) return {};
    return QStringLiteral("%1, the order of %2, change %3 by %4, is lost")
        .arg(order.tour, order.list)
        .arg(order.change)
        .arg(order.who);
}

void Witness::succeeded(int change) { successes.insert(change); }

QString Witness::told(int change) const {
    QStringList parts;
    for (const auto &version : versions)
        if (version.change == change)
            parts << version.thing.record + ", " + version.thing.field + " \"" + version.text + '"';
    for (const auto &removal : removals)
        if (removal.change == change) parts << removal.record + " removed";
    return "    change " + QString::number(change) + ": " + parts.join("; ");
}

// A plan whose dates were changed may lose days, and what was written of them before.
bool Witness::mayBeReplaced(const Version &version) const {
    if (!version.thing.record.startsWith("plan ")) return false;
    int arrangements = 0;
    bool hasRival = false;
    for (const Version &other : versions) {
        if (other.thing.tour != version.thing.tour || other.thing.record != version.thing.record) continue;
        arrangements += other.thing.field == "days";
        hasRival |= &other != &version && !knows(version.seen, other);
    }
    return hasRival && arrangements > 1;
}

QString Witness::faultOf(const Version &version, const Contents &contents) const {
    const auto &[tour, record, field] = version.thing;
    const QString what = QStringLiteral("%1, %2 of %3, change %4 by %5, \"%6\" ")
                             .arg(tour, field, record)
                             .arg(version.change)
                             .arg(version.who, version.text);
    const auto removesIt = [&](const Removal &removal) {
        if (removal.tour != tour || !isPartOf(removal.record, record)) return false;
        if (knows(removal.seen, version)) return true;
        const auto overruledIt = [&](int other) { // see joinShow(); else the later copy's stands, which may go then
            const bool isStronger = versions[other].who == web || field == "answers" || version.change < removal.change;
            return isStronger && versions[other].thing == version.thing && !version.seen.contains(other);
        };
        return std::any_of(removal.seen.begin(), removal.seen.end(), overruledIt);
    };
    if (std::any_of(removals.begin(), removals.end(), removesIt)) return {};
    if (!has(contents, tour, record)) return what + "is gone with its record, which nobody removed who had seen it";
    const auto [first, last] = contents.equal_range(version.thing);
    if (std::any_of(first, last, [&](const auto &entry) { return entry.second == version.text; })) return {};
    if (mayBeReplaced(version)) return {};
    if (first == last) return what + "is gone";
    for (auto entry = first; entry != last; ++entry) {
        const auto &instead = versionsOf(version.thing, entry->second);
        if (instead.isEmpty()) return what + "gave way to \"" + entry->second + "\", which nobody wrote";
        const auto mayReplaceIt = [&](int other) {
            const bool isBlind = version.who == web && versions[other].who != web;
            return !version.seen.contains(other) && (!isBlind || knows(versions[other].seen, version));
        };
        if (std::any_of(instead.begin(), instead.end(), mayReplaceIt)) return {};
    }
    return what + "gave way to the older \"" + first->second + "\"";
}

QString Witness::faultOf(const Removal &removal, const Contents &contents) const {
    if (!has(contents, removal.tour, removal.record)) return {};
    for (int number = 0; number < versions.size(); ++number) {
        const Version &version = versions[number];
        if (version.thing.tour != removal.tour || !isPartOf(removal.record, version.thing.record)) continue;
        const bool isUndecided = version.who != removal.who && removal.at - version.at < undecided;
        if (!removal.seen.contains(number) || isUndecided) return {};
    }
    const auto takesAllOfIt = [&](const Removal &other) { // somebody else's work brought that back as they knew it
        return other.tour == removal.tour && other.record != removal.record && isPartOf(other.record, removal.record);
    };
    if (std::any_of(removals.begin(), removals.end(), takesAllOfIt)) return {};
    const auto takesPartOfIt = [&](const Removal &other) { // which is a change of the record
        return other.tour == removal.tour && other.who != removal.who && other.record != removal.record &&
               isPartOf(removal.record, other.record);
    };
    if (std::any_of(removals.begin(), removals.end(), takesPartOfIt)) return {};
    return QStringLiteral("%1, %2, removed in change %3 by %4, is back")
        .arg(removal.tour, removal.record)
        .arg(removal.change)
        .arg(removal.who);
}

QStringList Witness::faults(const JsonObject &tour) const {
    const Contents contents = contentsOf(tour);
    const QString id = tour[u"id"].text();
    QStringList all;
    for (const Version &version : versions)
        if (version.thing.tour == id && successes.contains(version.change)) all << faultOf(version, contents);
    for (const auto &removal : removals)
        if (removal.tour == id && successes.contains(removal.change)) all << faultOf(removal, contents);
    for (const auto &order : orders)
        if (order.tour == id && successes.contains(order.change)) all << faultOf(order, tour);
    all.removeAll(QString());
    return all;
}
