#pragma once
#include <QString>

// This user's alone, in the system's folder for temporary files, which all users write to: for what needs a short path or
// much room. Ask at each use: the system deletes what nobody used for days, and then somebody else may take the name.
// Empty when there is no such place.
QString sharedTemporaryFolder();
