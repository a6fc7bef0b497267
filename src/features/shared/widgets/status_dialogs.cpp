#include "features/shared/widgets/status_dialogs.h"

#include "features/shared/widgets/question_dialog.h"

namespace {

constexpr QSize roomy(18, 12), compact(14, 12);

QuestionButton<IssuedStatusAction> buttonFor(IssuedStatusAction action) {
    switch (action) {
    case IssuedStatusAction::cancel:
        return {"Cancel", action, plainAnswer(compact)};
    case IssuedStatusAction::markNotIssued:
        return {"Mark as Not Issued", action, plainAnswer(compact)};
    case IssuedStatusAction::markIssued:
        return {"Mark as Issued", action, positiveAnswer(compact, QColor(0xFF0EA5E9))};
    case IssuedStatusAction::markPaid:
        return {"Mark as Paid", action, positiveAnswer(compact)};
    case IssuedStatusAction::markSigned:
        return {"Mark as Signed", action, positiveAnswer(compact)};
    case IssuedStatusAction::markExecuted:
        break;
    }
    Q_UNREACHABLE();
}

} // namespace

Task<bool> showAttachmentInfoDialog(QWidget *context, QString documentType, QString providerName, QString path) {
    const QString whatToDo = path.isEmpty()
                                 ? "The " + documentType +
                                       " has been downloaded to your device. Please attach the downloaded file "
                                       "manually to your email."
                                 : "Please attach this file manually to your email:\n" + path;
    const QString article = QString("AEIOU").contains(documentType.left(1)) ? "an " : "a ";
    const QString text =
        "You are about to send " + article + documentType + " via " + providerName +
        ".\n\nDue to browser security restrictions, we cannot automatically attach files to webmail drafts.\n\n" +
        whatToDo;
    const Question<bool> question{
        .title = "Attachment Reminder",
        .titleLook = {.role = TextRole::titleLarge, .weight = 700},
        .gap = 16,
        .text = text,
        .buttons = {{"Cancel", false, plainAnswer(roomy)}, {"Continue to Email", true, positiveAnswer(roomy), true}},
        .dialog = {.maxWidth = 650, .contentPadding = QMargins(32, 32, 32, 32)},
    };
    const auto answer = co_await askQuestion(context, question);
    co_return answer.value_or(false);
}

Task<std::optional<IssuedStatusAction>> showMarkAsIssuedDialog(QWidget *context, QString status, QString name,
                                                               DocumentKind kind) {
    QList<QuestionButton<IssuedStatusAction>> buttons;
    for (const IssuedStatusAction action : issuedStatusChoices(status, kind)) buttons << buttonFor(action);
    const Question<IssuedStatusAction> question{
        .title = "Update Status",
        .titleLook = {.role = TextRole::headlineSmall, .weight = 700},
        .gap = 12,
        .text = "Update the status of \"" + name + "\":",
        .textLook = {.role = TextRole::bodyLarge},
        .gapAboveButtons = 20,
        .buttons = buttons,
        .buttonSpacing = {12, 8},
        .dialog = {.maxWidth = 750, .contentPadding = QMargins(40, 0, 40, 20)},
    };
    return askQuestion(context, question);
}

Task<std::optional<bool>> showMarkAsContactedDialog(QWidget *context, QString name) {
    const Question<bool> question{
        .title = "Mark as Contacted?",
        .titleLook = {.role = TextRole::headlineSmall, .weight = 700},
        .text = "Would you like to mark " + name + " as \"Contacted\" in your database?",
        .textLook = {.role = TextRole::bodyLarge},
        .gapAboveButtons = 40,
        .buttons = {{"No, keep as is", std::nullopt, {.kind = ButtonKind::text}},
                    {"No", false, plainAnswer(roomy)},
                    {"Yes, Mark Contacted", true, positiveAnswer(roomy), true}},
        .buttonSpacing = {16, 12},
        .dialog = {.maxWidth = 750, .contentPadding = QMargins(40, 40, 40, 40)},
    };
    return askQuestion(context, question);
}
