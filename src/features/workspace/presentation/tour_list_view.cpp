#include "features/workspace/presentation/tour_list_view.h"

#include "core/theme/app_style.h"
#include "core/theme/app_theme.h"
#include "core/theme/icons.h"
#include "core/widgets/tool_tip.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tour_setup/presentation/tour_setup.h"
#include "features/tours/presentation/delete_tour.h"
#include "features/tours/presentation/edit_tour_dialog.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/presentation/tour_list_model.h"
#include "features/workspace/providers/sidebar_providers.h"

#include <QtWidgets>

class TourListView::Delegate : public QAbstractItemDelegate {
public:
    explicit Delegate(TourListView &view) : QAbstractItemDelegate(&view), view(view) {}

    QSize sizeHint(const QStyleOptionViewItem &, const QModelIndex &) const override {
        return {0, tileRowHeight(view.isCollapsed)};
    }
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override {
        (view.isCollapsed ? paintCollapsedTile : paintTile)(*painter, option.rect, view.tileOf(index));
    }

private:
    const TourListView &view;
};

TourListView::TourListView(Scope &scope, std::function<void()> onOpened, QWidget *parent)
    : PaintedRows(parent), scope(scope), onOpened(std::move(onOpened)), tours(new TourListModel(this)) {
    setModel(tours);
    setItemDelegate(new Delegate(*this));
    setAccessibleName("Tours");
    setFrameShape(NoFrame);
    setUniformItemSizes(true);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    viewport()->setAutoFillBackground(false);

    scope.watch(sidebarToursProvider, this, [this](const TourRefs &listed) {
        const bool wasInSight = viewport()->rect().intersects(visualRect(selected()));
        tours->setTours(listed);
        if (wasInSight) scrollTo(selected());
        tellSelected();
    });
    const auto repaint = [this](const auto &) { viewport()->update(); };
    scope.watch(selectedTourIdProvider, this, [this](const QString &) {
        scrollTo(selected()); // it may have been opened elsewhere
        tellSelected();
        viewport()->update();
    });
    scope.watch(focusOpenTourProvider, this, [this](bool isRequested) {
        if (!isRequested) return;
        this->scope.write(focusOpenTourProvider, false);
        setCurrentIndex(selected());
        if (isVisible()) setFocus(Qt::TabFocusReason);
    });
    scope.watch(backgroundTourProvider, this, repaint);
    scope.watch(isEditableInSidebarProvider(QString()), this, repaint);
    scope.watch(signedInUserProvider, this, repaint);
    scope.watch(settingsProvider, this, repaint);
}

void TourListView::setCollapsed(bool collapsed) {
    if (isCollapsed == collapsed) return;
    isCollapsed = collapsed;
    viewport()->setProperty(toolTipDelayProperty, collapsed ? QVariant(300) : QVariant());
    scheduleDelayedItemsLayout();
}

QModelIndex TourListView::selected() const { return tours->indexOf(scope.read(selectedTourIdProvider)); }

void TourListView::tellSelected() { selectionModel()->select(selected(), QItemSelectionModel::ClearAndSelect); }

TourTile TourListView::tileOf(const QModelIndex &index) const {
    const Tour &tour = *tours->tour(index);
    const bool isHovered = hovered().index == index;
    return {.tour = tour,
            .generation = generationOf(tour, scope.read(backgroundTourProvider)),
            .isSelected = scope.read(selectedTourIdProvider) == tour.id,
            .isHovered = isHovered,
            .isFocused = isReached(index),
            .hasMenu = scope.read(isEditableInSidebarProvider(tour.id)),
            .isMenuHovered = isHovered && hovered().isControl};
}

// ---- pointer and keyboard ----

RowPlace TourListView::placeAt(const QPoint &position) const {
    const QModelIndex index = indexAt(position);
    return {index, index.isValid() && !isCollapsed && tileMenuBox(visualRect(index)).contains(position)};
}

QString TourListView::toolTipAt(const RowPlace &place) const {
    const TourTile tile = tileOf(place.index);
    if (place.isControl) return tile.hasMenu ? "Tour options" : "Editing disabled";
    if (!isCollapsed && !isNameCut(visualRect(place.index), tile)) return {};
    return tile.tour.artist.isEmpty() ? tile.tour.name : tile.tour.name + " • " + tile.tour.artist;
}

QModelIndex TourListView::firstReached() const {
    return currentIndex().isValid() ? currentIndex() : selected().isValid() ? selected() : tours->index(0);
}

void TourListView::press(const RowPlace &place) {
    if (!place.isControl) return open(place.index);
    openMenu(place.index, viewport()->mapToGlobal(tileMenuBox(visualRect(place.index)).bottomLeft().toPoint()));
}

void TourListView::contextMenuEvent(QContextMenuEvent *event) {
    const bool isKey = event->reason() == QContextMenuEvent::Keyboard;
    const QModelIndex index = isKey ? currentIndex() : indexAt(event->pos());
    if (index.isValid())
        openMenu(index, isKey ? viewport()->mapToGlobal(visualRect(index).center()) : event->globalPos());
}

// ---- what they do ----

void TourListView::open(const QModelIndex &index) {
    const Shared<Tour> tour = tours->tour(index);
    if (generationOf(*tour, scope.read(backgroundTourProvider)) != Generation::None)
        return (void)setUpTour(this, scope); // shows how far it is
    openTour(scope, tour->id, isCollapsed ? 0 : scope.read(tourRightsProvider(tour->id)).firstTab);
    onOpened();
}

void TourListView::openMenu(const QModelIndex &index, const QPoint &position) {
    const Shared<Tour> tour = tours->tour(index);
    if (!scope.read(isEditableInSidebarProvider(tour->id))) return;
    auto *menu = new QMenu(this);
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addAction(icon(AppIcon::edit), "Edit Tour", this,
                    [this, tour] { (void)EditTourDialog::show(scope, this, tour); });
    markAsDestructive(menu->addAction("Delete Tour", this, [this, tour] { (void)deleteTour(this, scope, tour); }));
    menu->popup(position);
}
