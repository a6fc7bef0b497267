#pragma once
#include <QHash>
#include <QStringList>

// A state or province, with the names under which it stands in addresses: first its code.
struct CountryRegion {
    QString name;
    QStringList aliases;
};
const QHash<QString, QList<CountryRegion>> &countryRegions(); // of the countries that can be toured in parts

const QHash<QString, QString> &usStateCodes(); // of states and territories, by name
