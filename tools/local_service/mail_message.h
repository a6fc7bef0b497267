#pragma once
// How e-mails are written down: as they travel, and as the mailbox describes them.
#include "local_service/state.h"

namespace local_service {

Mail readMail(const QByteArray &raw); // as the application sent it; without a recipient when it is no e-mail
Json described(const Mail &mail);
QString snippetOf(const Mail &mail);

// One that answers another, which follows below the text as mail programs quote it.
void writeAnswer(Mail &mail, const QStringList &paragraphs, const Mail &answered);
QString asHtml(const QStringList &paragraphs);

} // namespace local_service
