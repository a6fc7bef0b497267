#include "core/log/debug_print.h"

#include <QDebug>

void debugPrint(const QString &message) { qInfo().noquote() << message; }
