#pragma once
// Which e-mails of a tour may have gone out though nobody has recorded it: the program was killed while it sent them, the
// mailbox didn't answer, or the user left it open. They wait on this computer until he says whether they did.
#include "core/platform/key_value_store.h"
#include "core/state/scope.h"

class MailDoubts {
public:
    MailDoubts(Scope &scope, const QString &tourId);
    bool contains(const QString &mail) const { return store->texts(record).contains(mail); }
    Task<> add(const QString &mail) const; // fails with FileError; then none is sent unseen
    void remove(const QStringList &mails) const;

private:
    const std::shared_ptr<KeyValueStore> store;
    const QString record;
};
