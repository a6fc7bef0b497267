#include "features/tour_overview/widgets/tour_cards_view.h"

#include "core/providers/today_notifier.h"
#include "core/utils/formatters.h"
#include "core/widgets/tool_tip.h"
#include "features/auth/providers/account_providers.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/tour_overview/providers/tours_list_providers.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/workspace/domain/tour_heading.h"
#include "features/workspace/presentation/tour_list_model.h"

#include <QAbstractItemDelegate>
#include <QHelpEvent>
#include <QKeyEvent>
#include <QMouseEvent>

class TourCardsView::Delegate : public QAbstractItemDelegate {
public:
    explicit Delegate(TourCardsView &view) : QAbstractItemDelegate(&view), view(view) {}
    QSize sizeHint(const QStyleOptionViewItem &, const QModelIndex &) const override {
        return {0, tourCardRowHeight()};
    }
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override {
        paintTourCard(*painter, option.rect, view.lookOf(index));
    }

private:
    const TourCardsView &view;
};

TourCardsView::TourCardsView(Scope &scope, QWidget *parent)
    : QListView(parent), scope(scope), tours(new TourListModel(this)) {
    setModel(tours);
    setItemDelegate(new Delegate(*this));
    setAccessibleName("Your tours");
    setFrameShape(NoFrame);
    setUniformItemSizes(true);
    setSelectionMode(NoSelection);
    setVerticalScrollMode(ScrollPerPixel);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setMouseTracking(true);
    viewport()->setAutoFillBackground(false);

    scope.watch(listedToursProvider, this, [this](const TourRefs &listed) { tours->setTours(listed); });
    const auto repaint = [this](const auto &) { viewport()->update(); };
    scope.watch(tourFactsProvider, this, repaint);
    scope.watch(selectedTourIdProvider, this, repaint);
    scope.watch(backgroundTourProvider, this, repaint);
    scope.watch(todayProvider, this, repaint);
}

TourCardLook TourCardsView::lookOf(const QModelIndex &index) const {
    const Tour &tour = *tours->tour(index);
    return {.tour = tour,
            .dates = formatTourDateRange(tour.startDate, tour.endDate, scope.read(monthYearFormatProvider)),
            .counts = countsIn(scope.read(tourFactsProvider).value(tour.id)),
            .generation = generationOf(tour, scope.read(backgroundTourProvider)),
            .isCompleted = isCompleted(tour, scope.read(todayProvider)),
            .isSelected = scope.read(selectedTourIdProvider) == tour.id,
            .isHovered = hovered == index,
            .isFocused = byKeyboard && hasFocus() && currentIndex() == index};
}

void TourCardsView::hover(const QModelIndex &index) {
    if (hovered == index) return;
    viewport()->setCursor(index.isValid() ? Qt::PointingHandCursor : Qt::ArrowCursor);
    hovered = index;
    viewport()->update();
}

bool TourCardsView::viewportEvent(QEvent *event) {
    if (event->type() == QEvent::Leave) hover({});
    if (event->type() == QEvent::ToolTip) {
        const auto &help = static_cast<const QHelpEvent &>(*event);
        const QModelIndex index = indexAt(help.pos());
        if (index.isValid() && isNameCut(visualRect(index), lookOf(index)))
            showToolTip(help, tours->tour(index)->name, viewport(), visualRect(index));
        return true;
    }
    return QListView::viewportEvent(event);
}

void TourCardsView::mousePressEvent(QMouseEvent *event) {
    byKeyboard = false;
    pressed = event->button() == Qt::LeftButton ? indexAt(event->pos()) : QModelIndex();
    setCurrentIndex(indexAt(event->pos()));
    viewport()->update();
}

void TourCardsView::mouseMoveEvent(QMouseEvent *event) { hover(indexAt(event->pos())); }

void TourCardsView::mouseReleaseEvent(QMouseEvent *event) {
    const QPersistentModelIndex was = std::exchange(pressed, {});
    if (was.isValid() && was == indexAt(event->pos())) Q_EMIT opened(tours->tour(was));
}

void TourCardsView::keyPressEvent(QKeyEvent *event) {
    byKeyboard = true;
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && currentIndex().isValid()) {
        Q_EMIT opened(tours->tour(currentIndex()));
        return;
    }
    QListView::keyPressEvent(event);
    viewport()->update();
}

void TourCardsView::focusInEvent(QFocusEvent *event) {
    byKeyboard = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    if (byKeyboard && !currentIndex().isValid()) setCurrentIndex(tours->index(0));
    QListView::focusInEvent(event);
}

#include "moc_tour_cards_view.cpp"
