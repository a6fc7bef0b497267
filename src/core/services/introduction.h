#pragma once
#include "core/platform/installation.h"

// How requests tell a public service who asks: "Velquarin/2.0 (contact@example.org)".
inline QByteArray introduction(const QString &name, const Installation &installation) {
    return (name + "/2.0 (" + installation.agentContact + ')').toUtf8();
}
