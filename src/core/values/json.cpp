#include "core/values/json_writer.h"

#include <QHash>

#include <charconv>
#include <cmath>

namespace {

constexpr qsizetype smallEnoughToSearch = 48;

const Json nothing;
const Json::List noList;
const JsonObject noMap;

} // namespace

struct JsonObject::Data : QSharedData {
    QList<Member> members;
    QHash<QString, qsizetype> places; // filled as soon as searching would be slow
    Source source;

    Data() = default;
    Data(const Data &other) : QSharedData(other), members(other.members), places(other.places) {} // about to change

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
        source = {};
        places.remove(members[i].key);
        for (auto &place : places)
            if (place > i) --place;
        members.removeAt(i);
    }
    void set(const QString &key, Json &&value) {
        source = {};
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

void JsonObject::setSource(Source source) {
    if (!d) d = new Data;
    d->source = std::move(source);
}
const JsonObject::Source *JsonObject::source() const { return d && d->source.type ? &d->source : nullptr; }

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

QStringView Json::letters() const & {
    const auto *text = std::get_if<QString>(&value);
    return text ? QStringView(*text) : QStringView();
}

const Json::List &Json::list() const & {
    const auto *list = std::get_if<List>(&value);
    return list ? *list : noList;
}

const JsonObject &Json::map() const & {
    const auto *map = std::get_if<JsonObject>(&value);
    return map ? *map : noMap;
}

void fetchTexts(const JsonObject &map) {
    for (const auto &member : map) __builtin_prefetch(member.value.letters().utf16());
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

QByteArray Json::toUtf8() const {
    JsonWriter writer;
    writer.add(*this);
    return writer.take();
}
