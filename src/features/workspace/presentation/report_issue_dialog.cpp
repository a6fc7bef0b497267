#include "features/workspace/presentation/report_issue_dialog.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/text_field.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/work/domain/typed_input.h"
#include "features/work/providers/unsaved_work.h"
#include "features/work/widgets/kept_input.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<QString>;

const QString form = "support request", part = "Description";

QColor faintDivider() { return withOpacity(AppColors::divider(), 0.6); }
QColor fill() { return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.04) : withOpacity(Qt::black, 0.02); }

QLayout *makeButtons(const Close &close, TextField *description) {
    const QSize padding(20, 11);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined, .padding = padding, .minimumHeight = 42});
    auto *send = new Button("Send Report", {.kind = ButtonKind::filled,
                                            .icon = AppIcon::send,
                                            .padding = padding,
                                            .weight = 600,
                                            .iconSize = 16,
                                            .minimumHeight = 42});
    send->setDefault(true);
    QObject::connect(cancel, &Button::clicked, [close] { close(); });
    QObject::connect(send, &Button::clicked, [close, description] { close(description->text()); });
    return dialogButtons({cancel, send});
}

QWidget *makeContent(Scope &scope, const Close &close) {
    auto *content = new QWidget;
    auto *description =
        new TextField({.hint = "Describe what happened, what you expected, and any steps to reproduce...",
                       .hintSize = 13,
                       .lines = 5,
                       .padding = {14, 14},
                       .fill = fill});
    auto *column = new QVBoxLayout(content);
    column->setSpacing(20);
    column->addWidget(new Divider(Qt::Horizontal, faintDivider));
    column->addWidget(description);
    column->addLayout(makeButtons(close, description));
    description->textEdit()->setAccessibleName(part);
    close.holdsInput([description] { return !description->text().trimmed().isEmpty(); });
    keepInput(scope, close, content, form, {description});
    return content;
}

} // namespace

Task<std::optional<QString>> ReportIssueDialog::show(Scope &scope, QWidget *context) {
    const AppDialogOptions options{.badge = AppIcon::support,
                                   .title = "Contact Support",
                                   .subtitle = "Logs will be automatically attached to your report",
                                   .maxWidth = 480};
    return CustomAppDialog::show<QString>(context, options,
                                          [&scope](const Close &close) { return makeContent(scope, close); });
}

void ReportIssueDialog::keep(Scope &scope, const QString &description) {
    scope.notifier(unsavedWorkProvider).keep(form, typedInput({{part, ""}}, {{part, description}}));
}
