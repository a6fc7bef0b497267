#include "features/venues/widgets/venue_list_notices.h"

#include "core/widgets/button.h"
#include "core/widgets/flow_layout.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

constexpr int widthForOneRow = 450;

QColor redEdge() { return withOpacity(AppTheme::current().error, 0.3); }

// Text, and a button at its end or below.
class NoticeLayout : public FlowLayout {
public:
    explicit NoticeLayout(QWidget *parent) : FlowLayout(parent) {}
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal; }
    QSize sizeHint() const override {
        const int width = scaled(widthForOneRow);
        return {width, heightForWidth(width)};
    }

protected:
    int place(const QRect &box, bool move) const override {
        const QRect inside = box.marginsRemoved(contentsMargins());
        QLayoutItem *text = itemAt(0), *button = itemAt(1);
        const QSize size = button->sizeHint();
        const bool isOneRow = inside.width() >= scaled(widthForOneRow);
        const int width = inside.width() - (isOneRow ? size.width() + Space::m : 0);
        const int textHeight = text->heightForWidth(width);
        const int height = isOneRow ? std::max(textHeight, size.height()) : textHeight + Space::s + size.height();
        if (move) {
            text->setGeometry({inside.left(), inside.top(), width, isOneRow ? height : textHeight});
            const int top = inside.top() + (isOneRow ? (height - size.height()) / 2 : height - size.height());
            button->setGeometry({QPoint(inside.right() + 1 - size.width(), top), size});
        }
        return height + contentsMargins().top() + contentsMargins().bottom();
    }
};

} // namespace

VenueListWarning::VenueListWarning(const QString &message, Button *action)
    : Card({.background = AppColors::errorBackground, .border = redEdge, .radius = Radius::large}),
      text(new TextLabel(message, {.weight = 500})) {
    auto *line = new QWidget;
    auto *row = new QHBoxLayout(line);
    row->setSpacing(Space::m);
    row->addWidget(new IconLabel(AppIcon::filter, {.color = &AppTheme::error, .size = 20}));
    row->addWidget(text, 1);
    auto *layout = new NoticeLayout(this);
    layout->setContentsMargins(Space::l, Space::s, Space::s, Space::s);
    layout->addWidget(line);
    layout->addWidget(action);
}

void VenueListWarning::setText(const QString &message) { text->setText(message); }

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
