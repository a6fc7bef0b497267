#pragma once
// Through what the user writes e-mails, as the setting has it.
#include <QString>

inline const QString gmailProvider = "Gmail", outlookProvider = "Outlook", yahooProvider = "Yahoo",
                     defaultAppProvider = "Default App";
