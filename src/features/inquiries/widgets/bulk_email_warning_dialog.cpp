#include "features/inquiries/widgets/bulk_email_warning_dialog.h"

#include "core/theme/app_colors.h"
#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/check_row.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/toasts.h"

#include <QBoxLayout>

namespace {

QWidget *makeWarning(const QString &text) {
    auto *box = new Card({.background = withOpacity(warningColor, 0.10),
                          .border = withOpacity(warningColor, 0.30),
                          .radius = Radius::large});
    auto *row = new QHBoxLayout(box);
    row->setContentsMargins(Space::l, Space::s, Space::l, Space::s);
    row->setSpacing(Space::m);
    row->addWidget(new IconLabel(AppIcon::warning, {.color = warningColor}), 0, Qt::AlignTop);
    row->addWidget(new TextLabel(text), 1);
    return box;
}

QWidget *makeContent(const BulkEmailWarning &warning, const CustomAppDialog::Closer<BulkEmailResult> &close) {
    const QString venues = counted(warning.venueCount, "venue");
    auto *name = new TextField({.label = "Test Name", .text = warning.testName});
    auto *email = new TextField({.label = "Test Email", .text = warning.testEmail});
    auto *test = new Button("Send Test Email",
                            {.kind = ButtonKind::outlined, .icon = AppIcon::send, .minimumHeight = ButtonHeight::bar});
    auto *isUnderstood =
        new CheckRow("I understand that this will send individual inquiry emails to " + venues + " immediately.");
    auto *isLast = new CheckRow("Don't show this warning again");
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    cancel->setShortcut(Qt::Key_Escape);
    auto *send = new Button(QString("Send All %1 Emails").arg(warning.venueCount), {.kind = ButtonKind::filled});
    const auto allow = [send](bool isAllowed) {
        send->setEnabled(isAllowed);
        setPlainToolTip(send, isAllowed ? QString() : "Tick the first box above");
    };
    allow(false);

    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::m);
    column->addWidget(
        makeWarning("You are about to send individual emails to " + venues + " using your saved template."));
    column->addWidget(new TextLabel("Test Run (Recommended)", {.role = TextRole::titleMedium, .weight = 700}));
    column->addWidget(new TextLabel("Send a single test email to yourself first to ensure all dynamic tags (like Venue "
                                    "Name) look correct.",
                                    {.color = AppColors::subtleText}));
    column->addWidget(name);
    column->addWidget(email);
    column->addWidget(test);
    column->addWidget(new Divider);
    column->addWidget(isUnderstood);
    column->addWidget(isLast);
    column->addLayout(dialogButtons({cancel, send}));

    QObject::connect(test, &Button::clicked, content, [=, onSendTest = warning.onSendTest] {
        (void)test->busyWhile(onSendTest(content, name->text(), email->text()));
    });
    QObject::connect(isUnderstood, &CheckRow::changed, send, allow);
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    QObject::connect(send, &Button::clicked, content,
                     [close, isLast] { close(BulkEmailResult{.dontShowAgain = isLast->isChecked()}); });
    return content;
}

} // namespace

Task<std::optional<BulkEmailResult>> showBulkEmailWarning(QWidget *context, BulkEmailWarning warning) {
    const AppDialogOptions options{.badge = AppIcon::warning,
                                   .title = "Bulk Email Warning",
                                   .maxWidth = 500,
                                   .showCloseButton = false,
                                   .insetPadding = QMargins(Space::l, Space::m, Space::l, Space::m),
                                   .barrierDismissible = false};
    return CustomAppDialog::show<BulkEmailResult>(context, options,
                                                  [&](const auto &close) { return makeContent(warning, close); });
}
