#include "features/mail/providers/mail_doubts.h"

#include "core/platform/local_boxes.h"
#include "features/auth/providers/auth_state_notifier.h"

MailDoubts::MailDoubts(Scope &scope, const QString &tourId)
    : store(scope.read(localBoxesProvider)->open("mail_doubts")),
      record(scope.read(signedInUserIdProvider) + '/' + tourId) {}

Task<> MailDoubts::add(const QString &mail) const {
    QStringList mails = store->texts(record);
    if (!mails.contains(mail)) mails << mail;
    return store->set(record, mails);
}

void MailDoubts::remove(const QStringList &mails) const {
    QStringList left = store->texts(record);
    if (left.removeIf([&](const QString &mail) { return mails.contains(mail); }) == 0) return;
    (void)(left.isEmpty() ? store->remove(record) : store->set(record, left));
}
