#include "core/values/creation_time.h"

#include "core/values/fields.h"

#include <QCryptographicHash>
#include <QtEndian>

DateTime creationTimeIn(const JsonObject &record, QStringView key) {
    if (const auto told = as::date(record[key])) return *told;
    const QByteArray hash = QCryptographicHash::hash(Json(record).toUtf8(), QCryptographicHash::Sha1);
    constexpr quint64 year = 365ull * 24 * 3600 * 1000 * 1000;
    return DateTime(QDate(2000, 1, 1)) + std::chrono::microseconds(qFromBigEndian<quint64>(hash.constData()) % year);
}
