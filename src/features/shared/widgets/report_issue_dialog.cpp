#include "features/shared/widgets/report_issue_dialog.h"

#include "core/theme/app_colors.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/icon_badge.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<QString>;

QColor faintDivider() { return withOpacity(AppColors::divider(), 0.6); }
QColor fill() { return AppTheme::current().isDark() ? withOpacity(Qt::white, 0.04) : withOpacity(Qt::black, 0.02); }

QLayout *makeHeader(const Close &close) {
    auto *titles = new QVBoxLayout;
    titles->setSpacing(0);
    titles->addWidget(
        new TextLabel("Contact Support", {.role = TextRole::titleMedium, .weight = 700, .letterSpacing = -0.2}));
    titles->addWidget(new TextLabel("Logs will be automatically attached to your report",
                                    {.role = TextRole::bodySmall, .color = AppColors::subtleText}));
    auto *cross = new IconButton(
        AppIcon::close, "Close",
        {.foreground = AppColors::subtleText, .padding = QSize(7, 7), .iconSize = 18, .minimumHeight = 32});
    QObject::connect(cross, &Button::clicked, [close] { close(); });
    auto *row = new QHBoxLayout;
    row->setSpacing(0);
    row->addWidget(iconBadge(AppIcon::support), 0, Qt::AlignVCenter);
    row->addSpacing(14);
    row->addLayout(titles, 1);
    row->addWidget(cross);
    return row;
}

QLayout *makeButtons(const Close &close, TextField *description) {
    const QSize padding(20, 11);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined, .padding = padding, .minimumHeight = 42});
    auto *send = new Button("Send Report", {.kind = ButtonKind::filled,
                                            .icon = AppIcon::send,
                                            .foreground = QColor(Qt::white),
                                            .padding = padding,
                                            .weight = 600,
                                            .iconSize = 16,
                                            .minimumHeight = 42});
    send->setDefault(true);
    QObject::connect(cancel, &Button::clicked, [close] { close(); });
    QObject::connect(send, &Button::clicked, [close, description] { close(description->text()); });
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addStretch();
    row->addWidget(cancel);
    row->addWidget(send);
    row->addStretch();
    return row;
}

QWidget *makeContent(const Close &close) {
    auto *content = new QWidget;
    auto *description =
        new TextField({.hint = "Describe what happened, what you expected, and any steps to reproduce...",
                       .hintSize = 13,
                       .lines = 5,
                       .padding = {14, 14},
                       .fill = fill});
    auto *column = new QVBoxLayout(content);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(20);
    column->addLayout(makeHeader(close));
    column->addWidget(new Divider(Qt::Horizontal, faintDivider));
    column->addWidget(description);
    column->addLayout(makeButtons(close, description));
    return content;
}

} // namespace

Task<std::optional<QString>> ReportIssueDialog::show(QWidget *context) {
    return CustomAppDialog::show<QString>(
        context, {.maxWidth = 480, .showCloseButton = false, .contentPadding = QMargins()}, makeContent);
}
