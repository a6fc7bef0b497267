#pragma once
// Where files of this user lie. The folders exist, or are made by whoever writes into them.
#include "core/state/scope.h"

struct Folders {
    QString documents;       // seen by the user: tours, signatures
    QString temporary;       // of this user alone; what lies there may vanish
    QString applicationData; // the program's own: preferences, caches
    QString runtime;         // where this user's running programs are found; no other user can write there
    bool operator==(const Folders &) const = default;
};

Folders systemFolders(Ref &ref);
inline constexpr Derived<Folders> foldersProvider{&systemFolders};
