#pragma once
// Every diagnostic line goes through here: debugPrint("[SYNC] Uploaded " + id); never a token, a password or a whole record.
#include <QString>

void debugPrint(const QString &message);
