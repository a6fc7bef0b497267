#pragma once
// What a guest works with for a main account until the settings of that account have come.
#include "features/settings/domain/app_settings.h"
#include "shared/domain/app_user.h"

// The guest's own settings with the rights that the account granted. Where nothing is known, he only looks.
AppSettings asGuestOf(const MainAccount &account, AppSettings own);
