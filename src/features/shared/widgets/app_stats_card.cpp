#include "features/shared/widgets/app_stats_card.h"

#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

QColor captionColor() { return AppTheme::current().isDark() ? QColor(0xFFBDBDBD) : AppTheme::current().hint; }

} // namespace

AppStatsCard::AppStatsCard(const QString &text, const QString &caption, QWidget *parent)
    : Card({.background = &AppTheme::card, .border = &AppTheme::divider, .radius = Radius::medium}, parent),
      value(new TextLabel(
          text, {.role = TextRole::headlineSmall, .color = &AppTheme::onBackground, .weight = 700, .maxLines = 1})) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::xl, Space::l, Space::xl, Space::l);
    column->setSpacing(Space::xs);
    column->addWidget(value);
    column->addWidget(new TextLabel(caption, {.color = captionColor}));
}

void AppStatsCard::setValue(const QString &text) { value->setText(text); }

#include "moc_app_stats_card.cpp"
