#pragma once
// A record has one list of its fields, from which it is read and written:
//
//     const Fields<TourNote> fields{
//         {"id", &TourNote::id, as::text},
//         {{"kind", "note_kind"}, &TourNote::kind, as::strictText},      // read from the first that holds something
//         {"answers", &TourNote::answers, as::map, WhenAbsent::LeftOut},
//     };
//     TourNote TourNote::fromMap(const Json &map) { return fields.read(map); }
//     JsonObject TourNote::toMap() const { return fields.write(*this); }
//
// A key that is missing or null, or a value that the rule cannot use, leaves what a new record has there: a default, a
// fresh id, the current time. Written are all fields in the order of the list, absent ones as null.
//
// Members that the list doesn't name, those of a newer version, are kept in `JsonObject others` and written after the
// fields. A record without that member drops them, and so does Fields<Record, Others::Dropped>. A rule that looks at more
// keys than its own lists them behind it.
#include "core/values/date_time.h"
#include "core/values/json.h"
#include "core/values/records.h"

#include <any>
#include <functional>

// The rules by which a stored value is read. An empty answer means "as if the key were missing". Strict rules and those
// for numbers, lists, maps and records throw a ReadError when the value is of another kind.
namespace as {

// Any value as people read it: 12 becomes "12".
QString text(const Json &value);
std::optional<QString> filledText(const Json &value); // "" counts as missing
QString strictText(const Json &value);

// true, " Yes ", 1 ...; what is unclear counts as missing.
std::optional<bool> flag(const Json &value);
bool strictFlag(const Json &value);

// What is no date counts as missing.
std::optional<DateTime> date(const Json &value);
DateTime strictDate(const Json &value);

double number(const Json &value);
qint64 truncatedNumber(const Json &value); // 2.9 becomes 2
qint64 wholeNumber(const Json &value);     // 3, neither 3.0 nor "3"

// 7.5 and "7.5", 12 and "12"; what is no such number counts as missing, 12.0 as a whole one too.
std::optional<double> numberInText(const Json &value);
std::optional<qint64> wholeNumberInText(const Json &value);

JsonObject map(const Json &value);       // an empty one may come as []
JsonObject recordMap(const Json &value); // a record may come as its JSON text

// A list as such, as an object whose keys are all numbers (it has gaps), or as the JSON text of one of them, also as
// text within text. What is something else tells nothing of the list. The strict one takes that for an empty list only
// when it holds nothing.
std::optional<Json::List> list(const Json &value);
Json::List strictList(const Json &value);

template<class T> Shared<T> record(const Json &value) { return recordOf<T>(value); }
template<class T> QList<Shared<T>> strictRecords(const Json &value) {
    QList<Shared<T>> records;
    for (const Json &element : elementsFor<T>(strictList(value))) records << recordOf<T>(element);
    return records;
}

// A value of an enumeration by its stored name, see nameOf().
template<class E> std::optional<E> name(const Json &value) {
    const auto names = namesOf(E());
    const auto found = std::find(names.begin(), names.end(), value.toString());
    return found == names.end() ? std::optional<E>() : E(found - names.begin());
}

// A list whose elements are read by another rule; those that count as missing are left out.
template<auto rule> auto readEach(const Json::List &elements) {
    QList<typename decltype(std::optional(rule(Json())))::value_type> found;
    found.reserve(elements.size());
    for (const Json &element : elements)
        if (std::optional value = rule(element)) found.append(*std::move(value));
    return found;
}
template<auto rule> auto anyListOf(const Json &value) { return readEach<rule>(list(value).value_or(Json::List())); }
template<auto rule> auto listOf(const Json &value) { return readEach<rule>(strictList(value)); }

// what: how the log calls an element that can't be read and is kept as it is.
template<class T> auto records(const char *what) {
    return [what](const Json &value) { return Records<T>::read(list(value).value_or(Json::List()), what); };
}

} // namespace as

// An enumeration that is stored by name has a function beside it that tells the names in the order of the values:
//     constexpr auto namesOf(Weather) { return std::array{"sun", "rain"}; }
template<class E> QString nameOf(E value) { return QString::fromLatin1(namesOf(value)[size_t(value)]); }

// A field's value as it is stored: dates as ISO text, enumerations by name, records as maps, absent values as null.
template<class T> Json stored(const T &value) {
    if constexpr (std::is_enum_v<T>)
        return nameOf(value);
    else if constexpr (requires { value.toIso(); })
        return value.toIso();
    else if constexpr (requires { value.write(); })
        return value.write();
    else if constexpr (requires { mapOf(value); })
        return value ? Json(mapOf(value)) : Json();
    else if constexpr (requires { value.has_value(); })
        return value ? stored(*value) : Json();
    else if constexpr (requires { value.constFirst(); } && !std::same_as<T, QString>) {
        Json::List elements;
        elements.reserve(value.size());
        for (const auto &element : value) elements.append(stored(element));
        return elements;
    } else
        return Json(value);
}

enum class WhenAbsent { Null, LeftOut };
enum class Others { Kept, Dropped };

template<class Record> class Field {
public:
    struct Keys : QStringList {
        Keys(const char *key) : QStringList(QString::fromLatin1(key)) {}
        Keys(std::initializer_list<const char *> keys) {
            for (const char *key : keys) append(QString::fromLatin1(key));
        }
    };

    // The rule is given the value of the key. One that has to look at other keys too takes the JsonObject itself.
    template<class Value, class Rule>
    Field(Keys keys, Value Record::*member, Rule rule, WhenAbsent whenAbsent = WhenAbsent::Null)
        : keys(std::move(keys)),
          whenAbsent(whenAbsent),
          isOf([member](const std::any &other) {
              const auto *same = std::any_cast<Value Record::*>(&other);
              return same && *same == member;
          }),
          write([member](const Record &record) { return stored(record.*member); }) {
        if constexpr (std::invocable<Rule, const Json &>)
            read = [member, rule](Record &record, const Json &value, const JsonObject &) {
                if (!value.isNull()) assign(record.*member, rule(value));
            };
        else
            read = [member, rule](Record &record, const Json &, const JsonObject &map) {
                assign(record.*member, rule(map));
            };
    }

private:
    template<class, Others> friend class Fields;
    template<class Value, class Found> static void assign(Value &value, Found &&found) {
        if constexpr (std::assignable_from<Value &, Found>)
            value = std::forward<Found>(found);
        else if (found)
            value = *std::forward<Found>(found);
    }

    QStringList keys;
    WhenAbsent whenAbsent;
    std::function<bool(const std::any &member)> isOf;
    std::function<void(Record &, const Json &, const JsonObject &)> read;
    std::function<Json(const Record &)> write;
};

// Finds the members of a map quickest when they are asked for in the order in which they are stored.
class MemberSearch {
public:
    explicit MemberSearch(const JsonObject &map) : map(map), next(map.begin()) {}
    const Json &firstOf(const QStringList &keys);        // that holds something, else null
    JsonObject others(const QSet<QString> &known) const; // once all known ones were asked for

private:
    const Json *find(const QString &key);
    const JsonObject &map;
    const JsonObject::Member *next;
};

template<class Record, Others others = Others::Kept> class Fields {
public:
    Fields(std::initializer_list<Field<Record>> fields) : fields(fields) {
        for (const auto &field : fields) keys.unite({field.keys.begin(), field.keys.end()});
    }

    Record read(const Json &json) const {
        const JsonObject map = as::recordMap(json);
        Record record;
        MemberSearch members(map);
        for (const auto &field : fields) {
            try {
                field.read(record, members.firstOf(field.keys), map);
            } catch (const ReadError &error) {
                throw ReadError(field.keys.first() + ": " + QString::fromUtf8(error.what()));
            }
        }
        if constexpr (keepsOthers) record.others = members.others(keys);
        return record;
    }

    JsonObject write(const Record &record) const {
        QList<JsonObject::Member> members;
        members.reserve(qsizetype(fields.size()));
        for (const auto &field : fields) {
            Json value = field.write(record);
            if (value.isNull() && field.whenAbsent == WhenAbsent::LeftOut) continue;
            members.append({field.keys.first(), std::move(value)});
        }
        if constexpr (keepsOthers)
            for (const auto &member : record.others) members.append(member);
        return JsonObject::ofDistinct(std::move(members));
    }

    // Under which a member is written: keyOf(&TourNote::kind) is "kind".
    QString keyOf(const std::any &member) const {
        const auto field =
            std::find_if(fields.begin(), fields.end(), [&](const auto &each) { return each.isOf(member); });
        Q_ASSERT(field != fields.end());
        return field->keys.first();
    }

private:
    static constexpr bool keepsOthers = others == Others::Kept && requires(Record record) { record.others; };
    std::vector<Field<Record>> fields;
    QSet<QString> keys;
};
