#pragma once
// Where files of this user lie. The folders exist, or are made by whoever writes into them.
#include "core/state/scope.h"

// Makes the folder unless it is there. False when it can't be made, and when others can reach into it or it is a link.
bool makePrivateFolder(const QString &path);

struct Folders {
    QString documents;       // seen by the user: tours, signatures
    QString temporary;       // of this user alone; what lies there may vanish. Empty when there is no room for it
    QString applicationData; // the program's own: preferences, caches
    QString runtime;         // where this user's running programs are found; no other user can write there
    bool operator==(const Folders &) const = default;
};

Folders systemFolders(Ref &ref);
inline constexpr Derived<Folders> foldersProvider{&systemFolders};

// Closes the program's own ones to other users, which covers what older versions left in them.
void closeOwnFolders(const Folders &folders);
