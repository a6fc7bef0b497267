#pragma once
#include "core/values/date_time.h"
#include "core/values/json.h"

// An old record that doesn't say when it was made gets a time that follows from its content: the same at each reading and
// on every computer, and older than all others. With the present one it would seem to change all the time.
DateTime creationTimeIn(const JsonObject &record, QStringView key);
inline DateTime createdAtIn(const JsonObject &record) { return creationTimeIn(record, u"createdAt"); }
