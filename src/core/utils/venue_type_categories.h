#pragma once
#include <QStringList>

const QStringList &standardVenueTypes();

// Map services and web pages name venue types in many ways and languages: "Irish Pub" and "Паб" are a "Bar / Pub".
// Empty when the type is not known.
QString getStandardizedVenueType(const QString &type);
