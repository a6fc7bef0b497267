#include "core/platform/preferences.h"

#include "core/platform/folders.h"

std::shared_ptr<KeyValueStore> systemPreferences(Ref &ref) {
    return openKeyValueFile(ref.scope.read(foldersProvider).applicationData + "/preferences.json");
}
