#include "core/values/json_parser.h"

#include <bitset>

#include <simdjson.h>

namespace {

constexpr std::string_view mark = "\xEF\xBB\xBF"; // at the beginning of a file it is none of its text

QString textOf(std::string_view utf8) {
    if (utf8.starts_with(mark)) return QString::fromUtf8(std::string(mark).append(utf8)); // Qt drops the first one
    return QString::fromUtf8(utf8.data(), qsizetype(utf8.size()));
}

// Most texts are keys that came before: they share their letters.
class Keys {
public:
    static constexpr size_t places = 256;
    static size_t placeOf(std::string_view key) { return qHashBits(key.data(), key.size()) % places; }
    QString at(size_t place, std::string_view key) {
        auto &known = all[place];
        if (known.utf8 != key) known = {std::string(key), textOf(key)};
        return known.text;
    }
    QString operator()(std::string_view key) { return at(placeOf(key), key); }

private:
    struct Key {
        std::string utf8;
        QString text;
    };
    std::array<Key, places> all;
};

using Element = simdjson::dom::element;
using Type = simdjson::dom::element_type;

Json simpleValue(const Element &element) {
    switch (element.type()) {
    case Type::BOOL:
        return bool(element);
    case Type::INT64:
        return int64_t(element);
    case Type::UINT64:
        return double(uint64_t(element));
    case Type::DOUBLE:
        return double(element);
    case Type::STRING:
        return textOf(element.get_string().value_unsafe());
    default:
        return {};
    }
}

// ---- what is known already ----

bool isSame(std::string_view utf8, QStringView known) {
    const auto size = qsizetype(utf8.size());
    if (size != known.size()) return size > known.size() && QAnyStringView(QUtf8StringView(utf8.data(), size)) == known;
    uint difference = 0; // as many bytes as letters: all have to be plain ones
    for (qsizetype i = 0; i < size; ++i) {
        const uint byte = uchar(utf8[size_t(i)]);
        difference |= (byte ^ known.utf16()[i]) | (byte & 0x80);
    }
    return difference == 0;
}

bool isSame(const Element &element, const Json &known) {
    if (element.type() == Type::ARRAY) {
        const auto array = element.get_array().value_unsafe();
        auto next = known.list().begin();
        const auto end = known.list().end();
        for (const auto child : array) {
            if (next == end || !isSame(child, *next)) return false;
            ++next;
        }
        return known.isList() && next == end;
    }
    if (element.type() == Type::OBJECT) {
        const auto object = element.get_object().value_unsafe();
        const auto *next = known.map().begin(), *end = known.map().end();
        fetchTexts(known.map());
        for (const auto member : object) {
            if (next == end || !isSame(member.key, next->key) || !isSame(member.value, next->value)) return false;
            ++next;
        }
        return known.isMap() && next == end;
    }
    if (element.type() == Type::STRING)
        return known.isText() && isSame(element.get_string().value_unsafe(), known.letters());
    return simpleValue(element) == known;
}

// ---- what is new ----

class Reader {
public:
    Json read(const Element &element, const Json &like) {
        if (element.type() == Type::ARRAY) return readList(element.get_array().value_unsafe(), like);
        if (!like.isNull() && isSame(element, like)) return like;
        if (element.type() == Type::OBJECT) return readMap(element.get_object().value_unsafe(), like.map());
        return simpleValue(element);
    }

private:
    static constexpr size_t fewMembers = 48;

    // One that was added or removed moves all that follow it.
    Json readList(const simdjson::dom::array &array, const Json &like) {
        const Json::List &known = like.list();
        auto next = array.begin();
        const auto end = array.end();
        qsizetype same = 0;
        for (; same < known.size() && next != end && isSame(*next, known[same]); ++next) ++same;
        if (like.isList() && same == known.size() && !(next != end)) return like;
        Json::List list = known.first(same);
        const auto size = qsizetype(array.size());
        list.reserve(size);
        for (; next != end; ++next) list.append(read(*next, known.value(known.size() - size + list.size())));
        return list;
    }

    JsonObject readMap(const simdjson::dom::object &object, const JsonObject &like) {
        const auto *known = like.begin();
        const auto counterpart = [&](const QString &key) -> const Json & {
            return known != like.end() && known->key == key ? known++->value : like[key];
        };
        if (object.size() <= fewMembers) return readSmall(object, counterpart);
        JsonObject map;
        for (const auto member : object) {
            const QString key = keys(member.key);
            map.set(key, read(member.value, counterpart(key)));
        }
        return map;
    }

    // No key that comes twice has a place of its own. So hardly any has to be searched for.
    JsonObject readSmall(const simdjson::dom::object &object, const auto &counterpart) {
        if (object.size() == 0) return {};
        QList<JsonObject::Member> members;
        members.reserve(qsizetype(object.size()));
        std::bitset<Keys::places> taken;
        for (const auto member : object) {
            const size_t place = Keys::placeOf(member.key);
            const QString key = keys.at(place, member.key);
            const auto earlier =
                taken[place] ? std::ranges::find(members, key, &JsonObject::Member::key) : members.end();
            taken.set(place);
            Json value = read(member.value, counterpart(key));
            if (earlier == members.end())
                members.append({key, std::move(value)});
            else
                earlier->value = std::move(value);
        }
        return JsonObject::ofDistinct(std::move(members));
    }

    Keys keys;
};

// What the fast parser refuses and stored texts hold all the same: halves of surrogate pairs, left where a text was
// cut, and whole numbers beyond 64 bits. The first become the sign for an unreadable character, the others real
// numbers.
class Repair {
public:
    explicit Repair(QByteArrayView text) : text(text) {}

    QByteArray operator()() {
        while (at < text.size()) {
            const char c = text[at];
            if (c == '"')
                takeText();
            else if (c == '-' || isDigit(c))
                takeNumber();
            else
                take(1);
        }
        return repaired;
    }

private:
    static bool isDigit(char c) { return c >= '0' && c <= '9'; }
    static bool isPartOfNumber(char c) {
        return isDigit(c) || c == '.' || c == 'e' || c == 'E' || c == '+' || c == '-';
    }
    void take(qsizetype size) {
        const auto taken = text.sliced(at, std::min(size, text.size() - at));
        repaired.append(taken.data(), taken.size());
        at += taken.size();
    }
    int escapedAt(qsizetype place) const { // the unit that \uXXXX stands for, else -1
        if (place + 6 > text.size() || text[place] != '\\' || text[place + 1] != 'u') return -1;
        bool isHex = false;
        const int unit = text.sliced(place + 2, 4).toByteArray().toInt(&isHex, 16);
        return isHex ? unit : -1;
    }
    void takeText() {
        take(1);
        while (at < text.size() && text[at] != '"') {
            const int unit = escapedAt(at);
            if (unit < 0)
                take(text[at] == '\\' ? 2 : 1);
            else if (!QChar::isSurrogate(char32_t(unit)))
                take(6);
            else if (QChar::isHighSurrogate(char32_t(unit)) && escapedAt(at + 6) >= 0xdc00 &&
                     escapedAt(at + 6) <= 0xdfff)
                take(12);
            else {
                repaired += "\\ufffd";
                at += 6;
            }
        }
        take(1);
    }
    void takeNumber() {
        const auto begin = at;
        while (at < text.size() && isPartOfNumber(text[at])) take(1);
        const auto number = text.sliced(begin, at - begin).toByteArray();
        bool fits = false;
        number.toLongLong(&fits);
        const bool isWhole = std::all_of(number.begin() + 1, number.end(), &isDigit);
        if (isWhole && !fits) repaired += "e0";
    }

    QByteArrayView text;
    qsizetype at = 0;
    QByteArray repaired;
};

} // namespace

std::optional<Json> Json::parse(QByteArrayView utf8, QString *error) { return parseJson(utf8, deepestOutside, error); }

std::optional<Json> parseJson(QByteArrayView utf8, int deepest, QString *error, const Json &like) {
    if (utf8.startsWith(mark)) utf8 = utf8.sliced(mark.size()); // some editors mark their files so
    simdjson::dom::parser parser;
    simdjson::dom::element root;
    (void)parser.allocate(size_t(utf8.size()), size_t(deepest)); // else parse() says what is wrong
    const char *text = utf8.isNull() ? "" : utf8.data(); // an empty view may point nowhere, the parser's text may not
    auto failure = parser.parse(text, size_t(utf8.size())).get(root);
    if (failure) { // of which kind, each version of the parser tells in its own way
        const QByteArray repaired = Repair(utf8)();
        failure = parser.parse(repaired.data(), size_t(repaired.size())).get(root);
    }
    if (!failure) return Reader().read(root, like);
    if (error) *error = simdjson::error_message(failure);
    return {};
}
