#pragma once
#include <QString>

// Deletes the folder with all that it holds; true when nothing is there any more. All deletion of folders passes here.
// Refused are an incomplete path, for an empty one names the working folder, and a link in the folder's place, for what
// it points to may be anything.
bool removeFolder(const QString &path);
