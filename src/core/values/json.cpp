#include "core/values/json_parser.h"

#include <QHash>

#include <bitset>
#include <charconv>
#include <cmath>

#include <simdjson.h>

namespace {

constexpr qsizetype smallEnoughToSearch = 48;

const Json nothing;
const Json::List noList;
const JsonObject noMap;

} // namespace

struct JsonObject::Data : QSharedData {
    QList<Member> members;
    QHash<QString, qsizetype> places; // filled as soon as searching would be slow

    qsizetype indexOf(QStringView key) const {
        if (!places.isEmpty()) return places.value(key.toString(), -1);
        for (qsizetype i = 0; i < members.size(); ++i)
            if (members[i].key == key) return i;
        return -1;
    }
    void index() {
        places.clear();
        if (members.size() <= smallEnoughToSearch) return;
        places.reserve(members.size());
        for (qsizetype i = 0; i < members.size(); ++i) places.insert(members[i].key, i);
    }
    void removeAt(qsizetype i) {
        places.remove(members[i].key);
        for (auto &place : places)
            if (place > i) --place;
        members.removeAt(i);
    }
    void set(const QString &key, Json &&value) {
        if (const auto i = indexOf(key); i >= 0) {
            members[i].value = std::move(value);
            return;
        }
        members.append({key, std::move(value)});
        if (!places.isEmpty())
            places.insert(key, members.size() - 1);
        else if (members.size() > smallEnoughToSearch)
            index();
    }
};

JsonObject::JsonObject() = default;
JsonObject::JsonObject(std::initializer_list<Member> members) : d(new Data) {
    d->members.reserve(qsizetype(members.size()));
    for (const auto &member : members) d->set(member.key, Json(member.value));
}
JsonObject JsonObject::ofDistinct(QList<Member> members) {
    JsonObject map;
    map.d = new Data;
    map.d->members = std::move(members);
    map.d->index();
    return map;
}
JsonObject::JsonObject(const JsonObject &) = default;
JsonObject::JsonObject(JsonObject &&other) noexcept = default;
JsonObject &JsonObject::operator=(const JsonObject &) = default;
JsonObject &JsonObject::operator=(JsonObject &&) noexcept = default;
JsonObject::~JsonObject() = default;

qsizetype JsonObject::size() const { return d ? d->members.size() : 0; }
const JsonObject::Member *JsonObject::begin() const { return d ? d->members.constData() : nullptr; }
const JsonObject::Member *JsonObject::end() const { return begin() + size(); }

const Json *JsonObject::find(QStringView key) const {
    const auto i = d ? d->indexOf(key) : -1;
    return i < 0 ? nullptr : &d->members[i].value;
}

const Json &JsonObject::operator[](QStringView key) const & {
    const auto *value = find(key);
    return value ? *value : nothing;
}
Json JsonObject::operator[](QStringView key) && { return std::as_const(*this)[key]; }

void JsonObject::set(const QString &key, Json value) {
    if (!d) d = new Data;
    d->set(key, std::move(value));
}

bool JsonObject::remove(QStringView key) {
    const auto i = std::as_const(d) ? std::as_const(d)->indexOf(key) : -1;
    if (i < 0) return false;
    d->removeAt(i);
    return true;
}

bool JsonObject::operator==(const JsonObject &other) const {
    if (d == other.d) return true;
    if (size() != other.size()) return false;
    for (const auto &member : *this) {
        const auto *theirs = other.find(member.key);
        if (!theirs || *theirs != member.value) return false;
    }
    return true;
}

bool Json::toBool(bool fallback) const {
    const auto *flag = std::get_if<bool>(&value);
    return flag ? *flag : fallback;
}

qint64 Json::toInteger(qint64 fallback) const {
    const auto *number = std::get_if<qint64>(&value);
    return number ? *number : fallback;
}

double Json::toReal(double fallback) const {
    if (const auto *whole = std::get_if<qint64>(&value)) return double(*whole);
    const auto *number = std::get_if<double>(&value);
    return number ? *number : fallback;
}

QString Json::toString(const QString &fallback) const {
    const auto *text = std::get_if<QString>(&value);
    return text ? *text : fallback;
}

const Json::List &Json::list() const & {
    const auto *list = std::get_if<List>(&value);
    return list ? *list : noList;
}

const JsonObject &Json::map() const & {
    const auto *map = std::get_if<JsonObject>(&value);
    return map ? *map : noMap;
}

QString realText(double number) {
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
    const double size = std::abs(number);
    char buffer[64];
    const bool plain = size == 0 || (size >= 1e-6 && size < 1e21);
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, number,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific)
                         .ptr;
    QString text = QString::fromLatin1(buffer, end - buffer);
    if (plain) return text.contains('.') ? text : text + ".0";
    const auto sign = text.indexOf('e') + 1; // 1e-07 is written 1e-7
    while (text.size() > sign + 2 && text[sign + 1] == '0') text.remove(sign + 1, 1);
    return text;
}

QString Json::text() const {
    switch (kind()) {
    case Kind::Null:
        return "null";
    case Kind::Bool:
        return std::get<bool>(value) ? "true" : "false";
    case Kind::Integer:
        return QString::number(std::get<qint64>(value));
    case Kind::Real:
        return realText(std::get<double>(value));
    case Kind::Text:
        return std::get<QString>(value);
    case Kind::List: {
        QStringList parts;
        for (const auto &element : list()) parts << element.text();
        return "[" + parts.join(", ") + "]";
    }
    case Kind::Map: {
        QStringList parts;
        for (const auto &member : map()) parts << member.key + ": " + member.value.text();
        return "{" + parts.join(", ") + "}";
    }
    }
    return {};
}

namespace {

void writeEscaped(QByteArray &out, const QByteArray &utf8) {
    qsizetype written = 0;
    for (qsizetype i = 0; i < utf8.size(); ++i) {
        const auto c = uchar(utf8[i]);
        if (c >= 0x20 && c != '"' && c != '\\') continue;
        out.append(utf8.constData() + written, i - written);
        written = i + 1;
        switch (c) {
        case '"':
            out += "\\\"";
            break;
        case '\\':
            out += "\\\\";
            break;
        case '\b':
            out += "\\b";
            break;
        case '\f':
            out += "\\f";
            break;
        case '\n':
            out += "\\n";
            break;
        case '\r':
            out += "\\r";
            break;
        case '\t':
            out += "\\t";
            break;
        default:
            out += "\\u00" + QByteArray::number(c, 16).rightJustified(2, '0');
        }
    }
    out.append(utf8.constData() + written, utf8.size() - written);
}

// Most texts are plain, and need no copy in between.
void writeText(QByteArray &out, const QString &text) {
    const auto isPlain = [](QChar c) { return c >= u' ' && c < u'\x7f' && c != u'"' && c != u'\\'; };
    std::array<char, 256> letters;
    qsizetype written = 0, size = 0;
    out += '"';
    do {
        const qsizetype end = std::min(text.size(), written + qsizetype(letters.size()));
        for (size = 0; written + size < end && isPlain(text[written + size]); ++size)
            letters[size_t(size)] = char(text[written + size].unicode());
        out.append(letters.data(), size);
        written += size;
    } while (size == qsizetype(letters.size()));
    if (written < text.size()) writeEscaped(out, QStringView(text).sliced(written).toUtf8());
    out += '"';
}

void write(QByteArray &out, const Json &json) {
    switch (json.kind()) {
    case Json::Kind::Null:
        out += "null";
        break;
    case Json::Kind::Bool:
        out += json.toBool() ? "true" : "false";
        break;
    case Json::Kind::Integer:
        out += QByteArray::number(json.toInteger());
        break;
    case Json::Kind::Real:
        out += std::isfinite(json.toReal()) ? realText(json.toReal()).toLatin1() : "null";
        break;
    case Json::Kind::Text:
        writeText(out, json.toString());
        break;
    case Json::Kind::List: {
        char before = '[';
        for (const auto &element : json.list()) {
            out += std::exchange(before, ',');
            write(out, element);
        }
        out += before == '[' ? "[]" : "]";
        break;
    }
    case Json::Kind::Map: {
        char before = '{';
        for (const auto &member : json.map()) {
            out += std::exchange(before, ',');
            writeText(out, member.key);
            out += ':';
            write(out, member.value);
        }
        out += before == '{' ? "{}" : "}";
        break;
    }
    }
}

QString textOf(std::string_view utf8) { return QString::fromUtf8(utf8.data(), qsizetype(utf8.size())); }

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

Json read(const simdjson::dom::element &element, Keys &keys);

// No key that comes twice has a place of its own. So hardly any has to be searched for.
JsonObject readSmall(const simdjson::dom::object &object, Keys &keys) {
    if (object.size() == 0) return {};
    QList<JsonObject::Member> members;
    members.reserve(qsizetype(object.size()));
    std::bitset<Keys::places> taken;
    for (const auto member : object) {
        const size_t place = Keys::placeOf(member.key);
        const QString key = keys.at(place, member.key);
        const auto earlier = taken[place] ? std::ranges::find(members, key, &JsonObject::Member::key) : members.end();
        taken.set(place);
        Json value = read(member.value, keys);
        if (earlier == members.end())
            members.append({key, std::move(value)});
        else
            earlier->value = std::move(value);
    }
    return JsonObject::ofDistinct(std::move(members));
}

Json read(const simdjson::dom::element &element, Keys &keys) {
    using Type = simdjson::dom::element_type;
    switch (element.type()) {
    case Type::NULL_VALUE:
        return {};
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
    case Type::ARRAY: {
        const auto array = element.get_array().value_unsafe();
        Json::List list;
        list.reserve(qsizetype(array.size()));
        for (const auto child : array) list.append(read(child, keys));
        return list;
    }
    case Type::OBJECT: {
        const auto object = element.get_object().value_unsafe();
        if (qsizetype(object.size()) <= smallEnoughToSearch) return readSmall(object, keys);
        JsonObject map;
        for (const auto member : object) map.set(keys(member.key), read(member.value, keys));
        return map;
    }
    }
    return {};
}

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

QByteArray Json::toUtf8() const {
    QByteArray out;
    write(out, *this);
    return out;
}

std::optional<Json> Json::parse(QByteArrayView utf8, QString *error) { return parseJson(utf8, deepestOutside, error); }

std::optional<Json> parseJson(QByteArrayView utf8, int deepest, QString *error) {
    if (utf8.startsWith("\xEF\xBB\xBF")) utf8 = utf8.sliced(3); // some editors mark their files so
    simdjson::dom::parser parser;
    simdjson::dom::element root;
    (void)parser.allocate(size_t(utf8.size()), size_t(deepest)); // else parse() says what is wrong
    const char *text = utf8.isNull() ? "" : utf8.data(); // an empty view may point nowhere, the parser's text may not
    auto failure = parser.parse(text, size_t(utf8.size())).get(root);
    if (failure) { // of which kind, each version of the parser tells in its own way
        const QByteArray repaired = Repair(utf8)();
        failure = parser.parse(repaired.data(), size_t(repaired.size())).get(root);
    }
    if (!failure) {
        Keys keys;
        return read(root, keys);
    }
    if (error) *error = simdjson::error_message(failure);
    return {};
}
