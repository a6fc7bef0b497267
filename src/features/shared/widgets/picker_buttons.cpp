#include "features/shared/widgets/picker_buttons.h"

#include "core/widgets/button.h"

#include <QBoxLayout>

namespace {

Button *answer(const QString &label, ThemeColor color, std::function<void()> run) {
    auto *button = new Button(
        label,
        {.kind = ButtonKind::text, .foreground = color, .padding = QSize(14, 10), .weight = 700, .fontSize = 15});
    QObject::connect(button, &Button::clicked, std::move(run));
    return button;
}

} // namespace

QLayout *pickerButtons(std::function<void()> cancel, std::function<void()> accept) {
    auto *ok = answer("OK", &AppTheme::textButton, std::move(accept));
    ok->setDefault(true);
    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(answer("CANCEL", &AppTheme::hint, std::move(cancel)));
    row->addWidget(ok);
    return row;
}
