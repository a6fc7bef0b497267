#include "features/venues/widgets/venue_table.h"

#include "core/theme/app_theme.h"
#include "core/widgets/scroll_view.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/saved_venues_notifier.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_lookups_notifier.h"
#include "features/venues/widgets/venue_actions.h"
#include "features/venues/widgets/venue_cell_painter.h"
#include "features/venues/widgets/venue_table_header.h"
#include "features/venues/widgets/venue_table_model.h"

#include <QtWidgets>

namespace {

constexpr int heightOfTable = 600, heightOfHeader = 56, heightOfRow = 80;

// Those without a width share what the others leave. In a narrow place the names need the room more than the figures.
constexpr int wideTable = 990;
int widthOf(int column, bool isWide) {
    constexpr std::array usual{50, 0, 0, 0, 100, 80, 100, 110, 130}, least{36, 0, 0, 0, 88, 52, 84, 97, 98};
    return scaled((isWide ? usual : least)[size_t(column)]);
}

template<class Keys> QSet<QString> setOf(const Keys &keys) { return {keys.begin(), keys.end()}; }

bool isControl(const VenueCell &cell) {
    return cell.kind == VenueCell::Tick || cell.kind == VenueCell::Button || cell.kind == VenueCell::Busy;
}

VenueMarks marksOf(const Tour *tour, const QStringList &beingSaved, const VenueLookups &lookups) {
    VenueMarks marks{.beingSaved = setOf(beingSaved),
                     .beingPlaced = setOf(lookups.loadingLocationKeys),
                     .beingMeasured = setOf(lookups.loadingCapacityKeys),
                     .withoutCapacity = setOf(lookups.failedCapacityFetchKeys)};
    if (tour) marks.saved = keysOf(tour->savedVenues);
    return marks;
}

} // namespace

class VenueTable::Delegate : public QAbstractItemDelegate {
public:
    explicit Delegate(VenueTable &view) : QAbstractItemDelegate(&view), view(view) {}
    QSize sizeHint(const QStyleOptionViewItem &, const QModelIndex &) const override {
        return {0, scaled(heightOfRow)};
    }
    void paint(QPainter *painter, const QStyleOptionViewItem &option, const QModelIndex &index) const override {
        view.paintCell(*painter, option.rect, index);
    }

private:
    const VenueTable &view;
};

VenueTable::VenueTable(Scope &scope, QString tour, OpenVenue open, QWidget *parent)
    : PaintedRows(parent),
      scope(scope),
      tourId(std::move(tour)),
      openVenue(std::move(open)),
      venues(new VenueTableModel(this)),
      header(new VenueTableHeader(this)) {
    setHorizontalHeader(header);
    setModel(venues);
    setItemDelegate(new Delegate(*this));
    setAccessibleName("Venues");
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    setShowGrid(false);
    setTabKeyNavigation(false);
    setAutoScroll(false); // a row under the pointer stays there while it is pressed
    setHorizontalScrollMode(ScrollPerPixel);
    fit();

    header->chosen = [this](VenueColumn column) {
        this->scope.notifier(venueFiltersProvider(tourId)).sortMainListBy(column);
    };
    header->reached = [this](VenueColumn column) { showColumn(column); };
    scope.watch(venueFiltersProvider(tourId), this,
                [this](const VenueFilters &filters) { header->setSort(filters.mainListColumnSort); });
    scope.watch(tourProvider(tourId), this, [this](const auto &) { followTour(); });
    scope.watch(savedVenuesProvider(tourId), this, [this](const auto &) { followTour(); });
    scope.watch(venueLookupsProvider(tourId), this, [this](const auto &) { followTour(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        isReadOnly = rights.isReadOnly;
        viewport()->update();
    });
}

void VenueTable::followTour() {
    tour = scope.read(tourProvider(tourId)).value();
    venues->setMarks(
        marksOf(tour.get(), scope.read(savedVenuesProvider(tourId)), scope.read(venueLookupsProvider(tourId))));
}

// ---- which rows ----

void VenueTable::showVenues(const QList<Shared<Venue>> &wanted) {
    venues->setVenues(wanted);
    scrollToTop();
}

QList<Shared<Venue>> VenueTable::inSight() const {
    const int first = rowAt(0), last = rowAt(viewport()->height() - 1);
    const bool wasSeen = isVisible() || verticalScrollBar()->value() > 0;
    if (first < 0 || !wasSeen) return {};
    return venues->shown().mid(first, last < 0 ? -1 : last - first + 1);
}

void VenueTable::hold(const HeldVenues &held) {
    const int cut = rowAt(0) < 0 ? 0 : rowViewportPosition(rowAt(0)); // of the first row in sight
    venues->setVenues(held.venues);
    executeDelayedItemsLayout(); // the scroll bar has to know how many they are
    verticalScrollBar()->setValue(int(held.first) * scaled(heightOfRow) - cut);
}

// ---- their place ----

void VenueTable::fit() {
    setFixedHeight(scaled(heightOfTable));
    header->setFixedHeight(scaled(heightOfHeader));
    verticalHeader()->setDefaultSectionSize(scaled(heightOfRow));
    int left = viewport()->width();
    const bool isWide = left >= scaled(wideTable);
    for (int column = 0; column < venueColumns; ++column) left -= widthOf(column, isWide);
    const int fitting = int(left / 3.2);
    const int share = fitting < scaled(80) ? scaled(112) : fitting;
    const int town = std::max(share, scaled(105)), lent = (town - share) / 4; // "Copenhagen," is never broken
    for (int column = 0; column < venueColumns; ++column) {
        const int width = widthOf(column, isWide);
        setColumnWidth(column, width > 0 ? width : share);
    }
    setColumnWidth(int(VenueColumn::Location), town);
    setColumnWidth(int(VenueColumn::Type), share - lent);
    setColumnWidth(int(VenueColumn::Name), std::max(int(share * 1.2) - 3 * lent, left - town - share + lent));
}

void VenueTable::showColumn(VenueColumn column) {
    const int left = columnViewportPosition(int(column));
    const int beyond = left + columnWidth(int(column)) - viewport()->width();
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() + std::min(left, std::max(0, beyond)));
}

void VenueTable::resizeEvent(QResizeEvent *event) {
    QTableView::resizeEvent(event);
    fit();
}

void VenueTable::changeEvent(QEvent *event) {
    QTableView::changeEvent(event);
    if (event->type() == QEvent::FontChange) fit();
}

void VenueTable::wheelEvent(QWheelEvent *event) {
    if (isScrolledPast(viewport())) return event->ignore();
    PaintedRows::wheelEvent(event);
}

// ---- what can be pressed ----

RowPlace VenueTable::placeAt(const QPoint &position) const {
    const QModelIndex index = indexAt(position);
    if (!index.isValid()) return {};
    const VenueCell cell = venues->cell(index);
    const auto isOnButton = [&] {
        return VenueCellPainter::buttonIn(visualRect(index), VenueColumn(index.column()), cell.text).contains(position);
    };
    return {index, isControl(cell) && (cell.kind != VenueCell::Button || isOnButton())};
}

QString VenueTable::toolTipAt(const RowPlace &place) const {
    const VenueCell cell = venues->cell(place.index);
    if (!cell.toolTip.isEmpty() || cell.kind != VenueCell::Text) return cell.toolTip;
    const bool isCut = VenueCellPainter::isCut(visualRect(place.index), VenueColumn(place.index.column()), cell.text);
    return isCut ? cell.text : QString();
}

QModelIndex VenueTable::firstReached() const {
    if (viewport()->rect().intersects(visualRect(currentIndex()))) return currentIndex();
    return venues->index(std::max(0, rowAt(0)), int(VenueColumn::Name));
}

void VenueTable::keyPressEvent(QKeyEvent *event) {
    const QModelIndex current = currentIndex();
    if (event->key() == Qt::Key_Up && current.row() <= 0) return header->setFocus(Qt::TabFocusReason);
    if (event->key() == Qt::Key_Space && current.isValid()) return pressByKey(current);
    PaintedRows::keyPressEvent(event);
    if (currentIndex() != current) scrollTo(currentIndex());
}

void VenueTable::pressByKey(const QModelIndex &index) { press({index, isControl(venues->cell(index))}); }

void VenueTable::press(const RowPlace &place) {
    if (isReadOnly) return;
    const Shared<Venue> venue = venues->venue(place.index);
    if (!place.isControl) return openVenue(venue);
    const VenueCell cell = venues->cell(place.index);
    if (cell.kind == VenueCell::Tick && cell.isTicked) return (void)deleteVenue(scope, this, tourId, venue->key());
    if (cell.kind == VenueCell::Tick) return (void)saveVenue(scope, this, tourId, venue);
    if (cell.kind != VenueCell::Button) return;
    const auto lookUp =
        VenueColumn(place.index.column()) == VenueColumn::Coordinates ? &lookUpLocation : &lookUpCapacity;
    (void)lookUp(scope, this, tourId, venue);
}

void VenueTable::paintCell(QPainter &painter, const QRect &box, const QModelIndex &index) const {
    const Venue &venue = *venues->venue(index);
    const bool isRowHovered = hovered().index.isValid() && hovered().index.row() == index.row() && !isReadOnly;
    const VenueCellState state{.isFestival = tour && isFestivalDuring(*tour, venue),
                               .isOddRow = index.row() % 2 == 1,
                               .isReadOnly = isReadOnly,
                               .isRowHovered = isRowHovered,
                               .isControlHovered =
                                   isRowHovered && hovered().isControl && hovered().index.column() == index.column(),
                               .isReached = isReached(index)};
    VenueCellPainter(painter, *viewport(), box, VenueColumn(index.column()), state).paint(venue, venues->cell(index));
}
