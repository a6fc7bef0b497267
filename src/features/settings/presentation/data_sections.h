#pragma once
// What keeps the data of this computer in order: the archive of all tours, and what may be thrown away.
#include "features/settings/presentation/settings_section.h"

class BackupRestoreSection : public SettingsSection {
public:
    explicit BackupRestoreSection(Scope &scope);
};

class AdvancedSettingsSection : public SettingsSection {
public:
    explicit AdvancedSettingsSection(Scope &scope);
};
