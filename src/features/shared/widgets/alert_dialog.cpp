#include "features/shared/widgets/alert_dialog.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<bool>;

QWidget *makeContent(const Alert &alert, const Close &close) {
    auto *content = new QWidget;
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::m);
    heading->addWidget(new IconLabel(alert.icon, {.color = &AppTheme::error}), 0, Qt::AlignTop);
    heading->addWidget(new TextLabel(alert.title, {.role = TextRole::titleLarge, .weight = 700}), 1);
    auto *ok = new Button("OK", {.kind = ButtonKind::text});
    ok->setDefault(true);
    QObject::connect(ok, &Button::clicked, content, [close] { close(); });
    auto *column = new QVBoxLayout(content);
    column->addLayout(heading);
    column->addSpacing(Space::l);
    column->addWidget(new TextLabel(alert.text));
    column->addSpacing(Space::l);
    column->addWidget(ok, 0, Qt::AlignRight);
    return content;
}

} // namespace

Task<> showAlert(QWidget *context, Alert alert) {
    const AppDialogOptions options{.maxWidth = 420,
                                   .showCloseButton = false,
                                   .contentPadding = QMargins(Space::xl, Space::xl, Space::l, Space::m)};
    co_await CustomAppDialog::show<bool>(context, options,
                                         [&alert](const Close &close) { return makeContent(alert, close); });
}
