#include "support/print.h"

#include "core/values/date_time.h"
#include "core/values/json.h"

std::ostream &operator<<(std::ostream &out, const QString &text) { return out << text.toStdString(); }
void PrintTo(const QString &text, std::ostream *out) { *out << '"' << text << '"'; }
void PrintTo(const QByteArray &bytes, std::ostream *out) { *out << '"' << bytes.toStdString() << '"'; }
void PrintTo(const QDate &date, std::ostream *out) { *out << date.toString(Qt::ISODate); }
void PrintTo(const DateTime &moment, std::ostream *out) { *out << moment.toIso(); }
void PrintTo(const Json &json, std::ostream *out) { *out << json.toUtf8().toStdString(); }
