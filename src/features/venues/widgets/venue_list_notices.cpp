#include "features/venues/widgets/venue_list_notices.h"

#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

constexpr int widthForOneRow = 450;

QColor redEdge() { return withOpacity(AppTheme::current().error, 0.3); }

} // namespace

VenueListWarning::VenueListWarning(const QString &message, Button *action)
    : Card({.background = AppColors::errorBackground, .border = redEdge, .radius = Radius::large}),
      text(new TextLabel(message, {.weight = 500})),
      row(new QBoxLayout(QBoxLayout::LeftToRight, this)) {
    auto *line = new QHBoxLayout;
    line->setSpacing(Space::m);
    line->addWidget(new IconLabel(AppIcon::filter, {.color = &AppTheme::error, .size = 20}));
    line->addWidget(text, 1);
    row->setContentsMargins(Space::l, Space::s, Space::s, Space::s);
    row->setSpacing(Space::s);
    row->addLayout(line, 1);
    row->addWidget(action, 0, Qt::AlignRight);
}

void VenueListWarning::setText(const QString &message) { text->setText(message); }

void VenueListWarning::resizeEvent(QResizeEvent *event) {
    Card::resizeEvent(event);
    row->setDirection(width() >= widthForOneRow * textScale() ? QBoxLayout::LeftToRight : QBoxLayout::TopToBottom);
}

QWidget *makeVenueListGap(const VenueListGap &gap) {
    auto *card = new Card;
    auto *column = new QVBoxLayout(card);
    column->setContentsMargins(Space::xl, Space::xxl, Space::xl, Space::xxl);
    column->setSpacing(Space::s);
    column->addStretch();
    column->addWidget(new IconLabel(AppIcon::search, {.color = &AppTheme::hint, .size = 48}), 0, Qt::AlignHCenter);
    column->addSpacing(Space::s);
    column->addWidget(
        new TextLabel(gap.title, {.role = TextRole::titleMedium, .weight = 700, .alignment = Qt::AlignCenter}));
    column->addWidget(new TextLabel(gap.text, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
    if (gap.action) {
        column->addSpacing(Space::m);
        column->addWidget(gap.action, 0, Qt::AlignHCenter);
    }
    column->addStretch();
    return card;
}
