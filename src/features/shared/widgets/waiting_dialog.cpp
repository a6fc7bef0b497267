#include "features/shared/widgets/waiting_dialog.h"

#include "core/widgets/button.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<bool>;

Task<> closeAfter(Finish work, Close close) {
    co_await work;
    close(true);
}

QWidget *makeContent(const WaitingDialog &dialog, const Close &close) {
    auto *content = new QWidget;
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::l);
    row->addWidget(new Spinner(28));
    row->addWidget(new TextLabel(dialog.text, {.maxLines = dialog.maxLines}), 1);
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined});
    QObject::connect(cancel, &Button::clicked, content, [close] { close(); });
    QList<QWidget *> buttons{cancel};
    if (!dialog.action.isEmpty()) {
        auto *action = new Button(dialog.action, {.kind = ButtonKind::text});
        QObject::connect(action, &Button::clicked, content, [content, act = dialog.onAction] { act(content); });
        buttons.prepend(action);
    }
    auto *column = new QVBoxLayout(content);
    column->setSpacing(Space::xl);
    column->addLayout(row);
    column->addLayout(dialogButtons(buttons));
    return content;
}

} // namespace

Task<bool> waitInDialog(QWidget *context, WaitingDialog dialog, Finish work) {
    if (work.work->isReady()) co_return true;
    const AppDialogOptions options{
        .badge = AppIcon::pending, .title = dialog.title, .maxWidth = 440, .barrierDismissible = false};
    const auto isDone = co_await CustomAppDialog::show<bool>(context, options, [&](const Close &close) {
        (void)closeAfter(work, close);
        return makeContent(dialog, close);
    });
    co_return isDone.has_value();
}
