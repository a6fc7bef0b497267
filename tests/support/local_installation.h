#pragma once
#include "core/platform/installation.h"
#include "local_service/installation_settings.h"

// Where a local service answers for all others, too: maps, mailboxes, pictures.
inline Installation localInstallation(const QString &address) {
    const auto settings = local_service::installationSettings(address);
    return readInstallation([&settings](const char *name) { return settings.value(name); });
}
