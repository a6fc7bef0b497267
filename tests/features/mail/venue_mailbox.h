#pragma once
// The mailbox of a user who writes with a venue:
//     receive("t1", {.from = "Sam <sam@hall.example>", .subject = "Friday", .html = "<p>Hi</p>"});
#include "core/values/date_time.h"
#include "local_service/mail_message.h"
#include "local_service/sample_accounts.h"
#include "local_service/state.h"

inline const QString hallEmail = "booking@hall.example";

inline void receive(local_service::State &state, const QString &thread, local_service::Mail mail) {
    static qint64 minute = 0;
    mail.id = thread + '-' + QString::number(++minute);
    mail.thread = thread;
    if (mail.to.isEmpty()) mail.to = "mara@lindqvist-touring.example";
    mail.sentAt = DateTime(QDate(2026, 2, 20), QTime(10, 0)).instant().milliseconds() + minute * 60'000;
    for (const auto &earlier : state.mails) {
        if (earlier.thread != thread) continue;
        mail.sentAt = std::max(mail.sentAt, earlier.sentAt + 1);
        const bool isSent = !earlier.raw.isEmpty() || earlier.from == local_service::ownerEmail;
        if (isSent) mail.answered = earlier.id; // people answer what they have got last
    }
    state.mails << mail;
}
