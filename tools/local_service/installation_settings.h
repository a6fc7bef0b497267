#pragma once
// What an installation must be told to work with the local service alone.
#include <QMap>
#include <QString>

namespace local_service {

inline const QString imageAccessKey = "00000000-0000-0000-000000000000-0000-0000";
inline const QString mailClientId = "velquarin-local", mailClientSecret = "local-secret";

// Environment variables by name: VELQUARIN_SITE and its like.
QMap<QString, QString> installationSettings(const QString &address);

} // namespace local_service
