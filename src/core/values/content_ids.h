#pragma once
#include "core/values/json.h"

// Elements that came without an id get one that follows from their content: the same at each reading and on every
// computer. With a fresh one, what was read twice would be two.
Json::List withIds(Json::List elements);
