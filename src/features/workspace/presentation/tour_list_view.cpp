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
    : QListView(parent), scope(scope), onOpened(std::move(onOpened)), tours(new TourListModel(this)) {
    setModel(tours);
    setItemDelegate(new Delegate(*this));
    setAccessibleName("Tours");
    setFrameShape(NoFrame);
    setUniformItemSizes(true);
    setSelectionMode(NoSelection);
    setVerticalScrollMode(ScrollPerPixel);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setMouseTracking(true);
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
    const bool isHovered = hovered.row == index;
    return {.tour = tour,
            .generation = generationOf(tour, scope.read(backgroundTourProvider)),
            .isSelected = scope.read(selectedTourIdProvider) == tour.id,
            .isHovered = isHovered,
            .isFocused = byKeyboard && hasFocus() && currentIndex() == index,
            .hasMenu = scope.read(isEditableInSidebarProvider(tour.id)),
            .isMenuHovered = isHovered && hovered.isMenu};
}

// ---- pointer and keyboard ----

TourListView::Place TourListView::placeAt(const QPoint &position) const {
    const QModelIndex index = indexAt(position);
    return {index, index.isValid() && !isCollapsed && tileMenuBox(visualRect(index)).contains(position)};
}

void TourListView::hover(Place place) {
    if (place == hovered) return;
    viewport()->setCursor(place.row.isValid() ? Qt::PointingHandCursor : Qt::ArrowCursor);
    hovered = std::move(place);
    viewport()->update();
}

QString TourListView::toolTipAt(const Place &place) const {
    if (!place.row.isValid()) return {};
    const TourTile tile = tileOf(place.row);
    if (place.isMenu) return tile.hasMenu ? "Tour options" : "Editing disabled";
    if (!isCollapsed && !isNameCut(visualRect(place.row), tile)) return {};
    return tile.tour.artist.isEmpty() ? tile.tour.name : tile.tour.name + " • " + tile.tour.artist;
}

bool TourListView::viewportEvent(QEvent *event) {
    if (event->type() == QEvent::Leave) hover({});
    if (event->type() != QEvent::ToolTip) return QListView::viewportEvent(event);
    const auto &help = static_cast<QHelpEvent &>(*event);
    const Place place = placeAt(help.pos());
    showToolTip(help, toolTipAt(place), viewport(), visualRect(place.row));
    return true;
}

void TourListView::scrollContentsBy(int dx, int dy) {
    QListView::scrollContentsBy(dx, dy);
    if (hovered.row.isValid()) hover(placeAt(viewport()->mapFromGlobal(QCursor::pos())));
}

void TourListView::mousePressEvent(QMouseEvent *event) {
    byKeyboard = false;
    pressed = event->button() == Qt::LeftButton ? placeAt(event->pos()) : Place();
    setCurrentIndex(indexAt(event->pos()));
    viewport()->update();
}

void TourListView::mouseMoveEvent(QMouseEvent *event) { hover(placeAt(event->pos())); }

void TourListView::mouseReleaseEvent(QMouseEvent *event) {
    const Place place = std::exchange(pressed, {});
    if (!place.row.isValid() || place != placeAt(event->pos())) return;
    if (place.isMenu)
        openMenu(place.row, viewport()->mapToGlobal(tileMenuBox(visualRect(place.row)).bottomLeft().toPoint()));
    else
        open(place.row);
}

void TourListView::keyPressEvent(QKeyEvent *event) {
    byKeyboard = true;
    const bool isEnter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (isEnter && currentIndex().isValid()) return open(currentIndex());
    QListView::keyPressEvent(event);
    viewport()->update();
}

void TourListView::focusInEvent(QFocusEvent *event) {
    byKeyboard = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    if (byKeyboard && !currentIndex().isValid()) {
        setCurrentIndex(selected().isValid() ? selected() : tours->index(0));
    }
    QListView::focusInEvent(event);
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
