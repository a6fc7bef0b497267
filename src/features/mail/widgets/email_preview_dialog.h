#pragma once
// A message that goes out through the user's Gmail mailbox, for a last look. All but its recipient can still be
// changed. It stays open until the message is on its way, so that nothing typed is lost when that fails.
#include "core/async/task.h"
#include "core/services/mail_result.h"
#include "core/state/scope.h"
#include "features/mail/domain/compose_address.h"

class QWidget;

struct GeneratedFile { // one of the message's files that the application has made, and how people call it
    QString path, name;
};

Task<Sent> showEmailPreview(Scope &scope, QWidget *context, EmailDraft draft, QStringList files,
                            GeneratedFile generated);
