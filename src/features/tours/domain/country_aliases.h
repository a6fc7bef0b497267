#pragma once
#include <QStringList>

// The names under which a country stands in addresses: its own, native ones, the two-letter code.
struct CountryAliases {
    QString name;
    QStringList aliases;
};
const QList<CountryAliases> &countryAliases();

// Whether a text is exactly one of them and no city too.
bool isCountryName(const QString &text);
