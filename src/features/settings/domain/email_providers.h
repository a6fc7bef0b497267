#pragma once
// Through what the user writes e-mails, as the setting has it.
#include "features/shared/domain/web_mail_login.h"

inline const QString gmailProvider = "Gmail", outlookProvider = "Outlook", yahooProvider = "Yahoo",
                     defaultAppProvider = "Default App";

struct WebMailProvider { // whose web page shows a draft
    QString provider, name;
    WebMail login;
};
inline const WebMailProvider webMailProviders[]{{outlookProvider, "Outlook", WebMail::Outlook},
                                                {yahooProvider, "Yahoo Mail", WebMail::Yahoo}};
