#pragma once
#include <QString>

// What a user reads while a venue takes a day, for what the work says that it does.
QString friendlyStatus(const QString &status);
