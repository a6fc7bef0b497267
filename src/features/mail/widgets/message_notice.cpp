#include "features/mail/widgets/message_notice.h"

#include "core/theme/measures.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

QWidget *makeMessageNotice(const MessageNotice &notice) {
    auto *box = new Card({.background = withOpacity(notice.tint, 0.12),
                          .border = std::nullopt,
                          .radius = notice.isRound ? notice.iconBox / 2 : Radius::card});
    box->setFixedSize(notice.iconBox, notice.iconBox);
    columnIn(box)->addWidget(new IconLabel(notice.icon, {.color = notice.color, .size = notice.iconBox / 2 - 2}), 0,
                             Qt::AlignCenter);

    auto *place = new QWidget;
    auto *column = columnIn(place, Space::m);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->addStretch();
    column->addWidget(box, 0, Qt::AlignHCenter);
    column->addWidget(
        new TextLabel(notice.title, {.role = TextRole::titleMedium, .weight = 600, .alignment = Qt::AlignCenter}));
    if (!notice.text.isEmpty())
        column->addWidget(new TextLabel(notice.text, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter}));
    if (notice.action) column->addWidget(notice.action, 0, Qt::AlignHCenter);
    column->addStretch();
    return place;
}
