#pragma once
#include <QString>

// Makes the folder, and those above it, unless they are there. What the program makes is this user's alone.
bool makeOwnFolder(const QString &path);
