#pragma once
#include <QStringList>

// The names under which a country stands in addresses: its own, native ones, the two-letter code.
struct CountryAliases {
    QString name;
    QStringList aliases;
};
const QList<CountryAliases> &countryAliases();

QString placeName(const QString &text);    // as names are compared: whatever their case, accents and dots
QString countryNamed(const QString &text); // the country that is known by one of these names; empty when there is none

// Whether a text is exactly one of them and no city too.
bool isCountryName(const QString &text);

// Two places by their parts: "leeds" and "leeds, england, uk", not "york" and "new york".
bool isSamePlace(const QStringList &a, const QStringList &b);
QStringList placeParts(const QString &place); // "Austin, TX" and "austin, Texas, USA" begin alike
