#pragma once
// Short questions about documents and messages. They change nothing themselves.
#include "core/async/task.h"
#include "features/shared/domain/issued_status.h"

#include <optional>

class QWidget;

// Before a document goes out with a webmail draft, to which it must be attached by hand. True: go on. With a path it is
// a file that the user had already, else it has just been downloaded.
Task<bool> showAttachmentInfoDialog(QWidget *context, QString documentType, QString providerName, QString path = {});

// What has become of a document; none when the dialog was closed.
Task<std::optional<IssuedStatusAction>> showMarkAsIssuedDialog(QWidget *context, QString status, QString name,
                                                               DocumentKind kind);

// Whether a venue or media outlet counts as contacted now; none leaves it as it is.
Task<std::optional<bool>> showMarkAsContactedDialog(QWidget *context, QString name);
