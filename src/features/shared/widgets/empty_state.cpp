#include "features/shared/widgets/empty_state.h"

#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

constexpr int lowest = 260, aroundIt = 280;

} // namespace

EmptyState::EmptyState()
    : Card({.radius = Radius::large}),
      title(new TextLabel({}, {.role = TextRole::titleMedium, .alignment = Qt::AlignCenter})),
      text(new TextLabel({}, {.color = AppColors::subtleText, .alignment = Qt::AlignCenter})),
      button(new Button({}, {.kind = ButtonKind::filled})),
      icon(new IconLabel(AppIcon::document, {.color = &AppTheme::hint, .size = 40})) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(Space::s);
    column->addStretch();
    column->addWidget(icon, 0, Qt::AlignHCenter);
    column->addWidget(title);
    column->addWidget(text);
    column->addSpacing(Space::s);
    column->addWidget(button, 0, Qt::AlignHCenter);
    column->addStretch();
    setMinimumHeight(scaled(lowest));
    connect(button, &Button::clicked, this, [this] { onClick(); });
}

void EmptyState::fillPage() { setMinimumHeight(std::max(scaled(lowest), window()->height() - scaled(aroundIt))); }

void EmptyState::tell(AppIcon sign, const QString &what, const QString &advice, const QString &action,
                      std::function<void()> act) {
    icon->setIcon(sign);
    title->setText(what);
    text->setText(advice);
    button->setText(action);
    button->setVisible(!action.isEmpty());
    onClick = std::move(act);
}
