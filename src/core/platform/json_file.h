#pragma once
// A JSON file that may be missing, half written or not ours. May run on a worker.
#include "core/values/json.h"

struct JsonFile {
    enum State { Missing, Blank, Damaged, Fine };
    State state = Missing;
    Json content;
    QString problem; // why it is damaged

    static JsonFile read(const QString &path, const Json &like = {}); // see parseJson()
};

// Moves a damaged file out of the way, so that nothing overwrites what can still be saved from it.
// Answers whether the name is free now.
bool setAside(const QString &path);
