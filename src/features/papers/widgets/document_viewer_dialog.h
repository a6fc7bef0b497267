#pragma once
// Shows the text of a document as a page of paper: a press release, what a media outlet says of itself, a contract with
// its signature.
//
//     (void)showDocumentViewerDialog(scope, this, {.title = release->title, .text = release->content, .download = [=] {
//         return pdf->generateAndSavePressRelease(tour, release->content);
//     }});
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/date_time.h"

class QWidget;

struct ViewedSignature {
    QString picture; // its path, or the picture itself as "data:image/..."
    QString signer = {};
    std::optional<DateTime> signedAt = {}; // today when nobody knows
};

struct ViewedDocument {
    QString title;
    QString text; // light markdown or HTML
    std::optional<ViewedSignature> signature = {};
    std::function<Task<bool>()> download = {}; // as PDF; false when the user cancels. Without it there is no button.
};

Task<> showDocumentViewerDialog(Scope &scope, QWidget *context, ViewedDocument document);
