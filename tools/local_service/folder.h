#pragma once
#include "local_service/state.h"

namespace local_service {

// Keeps the state in files, so that a developer finds yesterday's tours again. Only what changed is written.
class Folder {
public:
    explicit Folder(const QString &path) : path(path) {}
    bool read(State &state); // false when there is nothing yet
    void write(const State &state);

private:
    void writeTours(const State &state);

    QString path;
    QMap<QString, JsonObject> writtenTours;
    QByteArray writtenRest;
};

} // namespace local_service
