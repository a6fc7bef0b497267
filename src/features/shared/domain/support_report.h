#pragma once
#include "shared/domain/app_user.h"

// The message about a problem that goes to the support, beside the log.
QString supportReport(const std::optional<AppUser> &user, const QString &description);
