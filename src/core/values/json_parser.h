#pragma once
#include "core/values/json.h"

// What comes from outside may be nested less deeply than what a file may hold, so that all that was taken over can be
// stored and read again. Json::parse() is for the former.
inline constexpr int deepestOutside = 500, deepestInFile = 1500;

// What is the same in `like` is taken from there, in the same order only. Another copy of a large tour is read in a
// fifth of the time then, and hardly takes memory.
std::optional<Json> parseJson(QByteArrayView utf8, int deepest, QString *error = nullptr, const Json &like = {});
