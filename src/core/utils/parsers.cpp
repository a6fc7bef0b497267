#include "core/utils/parsers.h"

#include "core/values/fields.h"

#include <cmath>

namespace {

qint64 wholePart(double number) {
    const bool fits = std::abs(number) < 0x1p63;
    return fits ? qint64(number) : 0;
}

qint64 wholeNumberIn(const QString &text) {
    bool whole = false;
    const qint64 number = text.trimmed().toLongLong(&whole);
    return whole ? number : wholePart(text.trimmed().toDouble());
}

} // namespace

bool asBool(const Json &value, bool fallback) { return as::flag(value).value_or(fallback); }

qint64 asInt(const Json &value) {
    if (value.isText()) return wholeNumberIn(value.toString());
    return value.isInteger() ? value.toInteger() : wholePart(value.toReal());
}
