#include "features/tour_overview/widgets/tour_cards_view.h"

#include "core/providers/today_notifier.h"
#include "core/utils/formatters.h"
#include "features/auth/providers/account_providers.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/tour_overview/providers/tours_list_providers.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/workspace/domain/tour_heading.h"
#include "features/workspace/presentation/tour_list_model.h"

#include <QAbstractItemDelegate>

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
    : PaintedRows(parent), scope(scope), tours(new TourListModel(this)) {
    setModel(tours);
    setItemDelegate(new Delegate(*this));
    setAccessibleName("Your tours");
    setFrameShape(NoFrame);
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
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
            .isHovered = hovered().index == index,
            .isFocused = isReached(index)};
}

QString TourCardsView::toolTipAt(const RowPlace &place) const {
    return isNameCut(visualRect(place.index), lookOf(place.index)) ? tours->tour(place.index)->name : QString();
}

QModelIndex TourCardsView::firstReached() const { return currentIndex().isValid() ? currentIndex() : tours->index(0); }

void TourCardsView::press(const RowPlace &place) { Q_EMIT opened(tours->tour(place.index)); }

#include "moc_tour_cards_view.cpp"
