#pragma once
// Whether the user books as the artist or for others, on which the words of e-mail templates depend. A change asks what
// becomes of the templates of his tours.
#include "features/settings/presentation/settings_section.h"

class RoleSettingsSection : public SettingsSection {
public:
    explicit RoleSettingsSection(Scope &scope);
};
