#pragma once
// What a litre or gallon costs and what is driven: the figures of every fuel estimate. A dialog changes them.
#include "features/settings/presentation/settings_section.h"

class FuelSettingsSection : public SettingsSection {
public:
    explicit FuelSettingsSection(Scope &scope);
};
