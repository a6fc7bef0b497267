#pragma once
// How values look when a test fails. Every test file includes this by itself.
#include <QString>

#include <ostream>

class DateTime;
class Json;

std::ostream &operator<<(std::ostream &out, const QString &text);
void PrintTo(const QString &text, std::ostream *out);
void PrintTo(const QByteArray &bytes, std::ostream *out);
void PrintTo(const QDate &date, std::ostream *out);
void PrintTo(const DateTime &moment, std::ostream *out);
void PrintTo(const Json &json, std::ostream *out);
