#include "core/widgets/suggestion_look.h"

#include "core/theme/paint.h"

#include <QListView>
#include <QStyledItemDelegate>

namespace {

constexpr int textInset = 14; // as in the field

class SuggestionRow : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override {
        option.widget->style()->drawPrimitive(QStyle::PE_PanelItemViewItem, &option, painter, option.widget);
        if (index.row() > 0)
            painter->fillRect(QRect(option.rect.topLeft(), QSize(option.rect.width(), 1)), AppTheme::getDividerColor());
        paintText(*painter, option.rect.adjusted(textInset - 1, 0, -textInset, 0), index.data().toString(),
                  textStyle(TextRole::bodyMedium), Qt::AlignLeft | Qt::AlignVCenter);
    }
};

} // namespace

void lookLikeSuggestions(QListView *list) {
    list->viewport()->setAutoFillBackground(false);
    list->setFocusPolicy(Qt::NoFocus);
    list->setMouseTracking(true);
    list->viewport()->setCursor(Qt::PointingHandCursor);
    list->setVerticalScrollMode(QAbstractItemView::ScrollPerPixel);
    list->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    list->setItemDelegate(new SuggestionRow(list));
    list->setAccessibleName("Suggestions");
}
