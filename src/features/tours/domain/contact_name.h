#pragma once
// Older files hold a contact's whole name under "contactName" in place of a first and a last name.
#include "core/values/json.h"

std::optional<QString> contactFirstName(const JsonObject &map);
std::optional<QString> contactLastName(const JsonObject &map);
