#pragma once
#include "core/values/json.h"

// What comes from outside may be nested less deeply than what a file may hold, so that all that was taken over can be
// stored and read again. Json::parse() is for the former.
inline constexpr int deepestOutside = 500, deepestInFile = 1500;
std::optional<Json> parseJson(QByteArrayView utf8, int deepest, QString *error = nullptr);
