#pragma once
// Through which mailbox or program the user sends e-mails. Choosing a mailbox signs in to it, once; disconnecting signs
// out.
#include "features/settings/presentation/settings_section.h"

class EmailSettingsSection : public SettingsSection {
public:
    explicit EmailSettingsSection(Scope &scope);
};
