#pragma once
// Lenient readers for values whose kind depends on who wrote them.
#include "core/values/json.h"

bool asBool(const Json &value, bool fallback); // also "yes", " TRUE ", 0
qint64 asInt(const Json &value);               // also "42", 2.9; without its fraction; 0 when it is no number
