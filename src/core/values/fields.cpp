#include "core/values/fields.h"

#include <cmath>

namespace {

QString nameOf(Json::Kind kind) {
    switch (kind) {
    case Json::Kind::Null:
        return "nothing";
    case Json::Kind::Bool:
        return "a flag";
    case Json::Kind::Integer:
    case Json::Kind::Real:
        return "a number";
    case Json::Kind::Text:
        return "text";
    case Json::Kind::List:
        return "a list";
    case Json::Kind::Map:
        return "a map";
    }
    return {};
}

[[noreturn]] void refuse(const Json &value, const char *expected) {
    throw ReadError(QStringLiteral("expected %1, found %2").arg(QLatin1String(expected), nameOf(value.kind())));
}

void require(bool holds, const char *expected, const Json &value) {
    if (!holds) refuse(value, expected);
}

} // namespace

QString as::text(const Json &value) { return value.text(); }

QString as::strictText(const Json &value) {
    require(value.isText(), "text", value);
    return value.toString();
}

std::optional<QString> as::filledText(const Json &value) {
    const QString text = value.text();
    return text.isEmpty() ? std::optional<QString>() : text;
}

std::optional<bool> as::flag(const Json &value) {
    if (value.isBool()) return value.toBool();
    if (!value.isText() && !value.isInteger()) return {};
    const QString word = value.text().toLower().trimmed();
    if (word == u"true" || word == u"yes" || word == u"1") return true;
    if (word == u"false" || word == u"no" || word == u"0") return false;
    return {};
}

bool as::strictFlag(const Json &value) {
    require(value.isBool(), "a flag", value);
    return value.toBool();
}

std::optional<DateTime> as::date(const Json &value) { return DateTime::parse(value.text()); }

DateTime as::strictDate(const Json &value) {
    if (const auto date = DateTime::parse(strictText(value))) return *date;
    refuse(value, "a date");
}

double as::number(const Json &value) {
    require(value.isNumber(), "a number", value);
    return value.toReal();
}

qint64 as::truncatedNumber(const Json &value) {
    if (value.isInteger()) return value.toInteger();
    const double number = as::number(value);
    require(std::abs(number) < 0x1p63, "a number of 64 bits", value);
    return qint64(number);
}

qint64 as::wholeNumber(const Json &value) {
    require(value.isInteger(), "a whole number", value);
    return value.toInteger();
}

std::optional<double> as::numberInText(const Json &value) {
    if (value.isNumber()) return value.toReal();
    bool isNumber = false;
    const double number = value.toString().toDouble(&isNumber);
    return isNumber && std::isfinite(number) ? std::optional(number) : std::nullopt;
}

std::optional<qint64> as::wholeNumberInText(const Json &value) {
    if (value.isInteger()) return value.toInteger();
    bool isNumber = false;
    const qint64 number = value.toString().toLongLong(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

JsonObject as::map(const Json &value) {
    require(value.isMap() || value == Json(Json::List()), "a map", value);
    return value.map();
}

JsonObject as::recordMap(const Json &value) {
    const Json map = value.isText() ? Json::parse(value.toString()).value_or(value) : value;
    require(map.isMap(), "a map", value);
    return map.map();
}

std::optional<Json::List> as::list(const Json &value) {
    if (value.isList()) return value.list();
    if (value.isText()) {
        const auto decoded = Json::parse(value.toString());
        return decoded ? list(*decoded) : std::nullopt;
    }
    const auto isNumber = [](const QString &key) {
        return !key.isEmpty() && std::all_of(key.begin(), key.end(), [](QChar c) { return c >= '0' && c <= '9'; });
    };
    Json::List elements;
    for (const auto &[key, element] : value.map()) {
        if (!isNumber(key)) return {};
        elements.append(element);
    }
    return elements.isEmpty() ? std::optional<Json::List>() : elements;
}

Json::List as::strictList(const Json &value) {
    if (const auto elements = list(value)) return *elements;
    const bool holdsNothing = value == Json(false) || value == Json("") || value == Json(JsonObject());
    require(holdsNothing, "a list", value);
    return {};
}

const Json &MemberSearch::firstOf(const QStringList &keys) {
    static const Json nothing;
    for (const QString &key : keys)
        if (const Json *value = find(key); value && !value->isNull()) return *value;
    return nothing;
}

JsonObject MemberSearch::others(const QSet<QString> &known) const {
    QList<JsonObject::Member> others;
    for (const auto *member = next; member != map.end(); ++member) // what lies before was found
        if (!known.contains(member->key)) others.append(*member);
    return others.isEmpty() ? JsonObject() : JsonObject::ofDistinct(std::move(others));
}

const Json *MemberSearch::find(const QString &key) {
    if (next == map.end() || next->key != key) return map.find(key);
    return &next++->value;
}
