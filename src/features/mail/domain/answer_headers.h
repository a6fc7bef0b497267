#pragma once
// Who gets the user's answer in a thread of the conversation with a venue, and to which message it refers.
#include "features/tours/domain/email_thread.h"

#include <QSet>

// Whether both have an address at a domain of the venue's own. At gmail.com and the like everybody may have one.
bool isOfSameHouse(const QString &address, const QString &venueEmail);

struct AnswerHeaders {
    QString recipients;
    QString inReplyTo; // the last message that the venue knows; without one the mailbox begins a new thread
};
// otherVenues: their addresses. One at the same domain is no colleague's.
AnswerHeaders answerTo(const EmailThread &thread, const QString &venueEmail, const QSet<QString> &otherVenues = {});
