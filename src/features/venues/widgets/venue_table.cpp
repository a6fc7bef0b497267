#include "features/venues/widgets/venue_table.h"

#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/tool_tip.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/saved_venues_notifier.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_lookups_notifier.h"
#include "features/venues/widgets/venue_actions.h"
#include "features/venues/widgets/venue_table_header.h"
#include "features/venues/widgets/venue_table_model.h"

#include <QtWidgets>

namespace {

constexpr int heightOfTable = 600, heightOfHeader = 56, heightOfRow = 80, iconSide = 20;
const QColor festivalGreen = 0xFF065F46;

// Those without a width share what the others leave.
int widthOf(VenueColumn column) {
    constexpr std::array widths{50, 0, 0, 0, 100, 80, 100, 110, 130};
    return scaled(widths[size_t(column)]);
}

int mostLines(VenueColumn column) { return column == VenueColumn::Name || column == VenueColumn::Location ? 2 : 1; }

Qt::Alignment alignmentOf(VenueColumn column) {
    return column == VenueColumn::Coordinates ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter;
}

QRect inside(const QRect &cell) { return cell.adjusted(Space::m, 0, -Space::m, 0); }

QRect iconBox(const QRect &cell, Qt::Alignment alignment, int side = scaled(iconSide)) {
    return QStyle::alignedRect(Qt::LeftToRight, alignment, {side, side}, inside(cell));
}

TextStyle textLook(QColor color, double size = 14, int weight = 400) {
    return {.size = size, .weight = weight, .color = color};
}

TextStyle buttonText(QColor color) { return textLook(color, 13, 600); }

QRect buttonBox(const QRect &cell, VenueColumn column, const QString &text) {
    const int width = int(std::ceil(QFontMetricsF(buttonText({}).font()).horizontalAdvance(text))) + 2 * Space::s;
    return QStyle::alignedRect(Qt::LeftToRight, alignmentOf(column), {width, scaled(36)},
                               cell.adjusted(Space::xs, 0, -Space::xs, 0));
}

QStringList linesOf(const QString &text, const TextStyle &style, double width, int most) {
    const QFont font = style.font();
    if (QFontMetricsF(font).horizontalAdvance(text) <= width) return {text};
    return breakLines(text, font, width, most);
}

struct Line {
    QString text;
    TextStyle style;
    double height() const { return style.size * 1.4 * textScale(); }
};

void paintLines(QPainter &painter, const QRect &box, const QList<Line> &lines, Qt::Alignment alignment) {
    double height = 0;
    for (const Line &line : lines) height += line.height();
    double top = box.top() + (box.height() - height) / 2;
    for (const Line &line : lines) {
        paintText(painter, {double(box.left()), top, double(box.width()), line.height()}, line.text, line.style,
                  alignment);
        top += line.height();
    }
}

template<class Keys> QSet<QString> setOf(const Keys &keys) { return {keys.begin(), keys.end()}; }

VenueMarks marksOf(const Tour *tour, const QStringList &beingSaved, const VenueLookups &lookups) {
    VenueMarks marks{.beingSaved = setOf(beingSaved),
                     .beingPlaced = setOf(lookups.loadingLocationKeys),
                     .beingMeasured = setOf(lookups.loadingCapacityKeys),
                     .withoutCapacity = setOf(lookups.failedCapacityFetchKeys)};
    if (!tour) return marks;
    for (const auto &venue : tour->savedVenues) marks.saved << venue->key();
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
    : QTableView(parent),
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
    setSelectionMode(NoSelection);
    setShowGrid(false);
    setTabKeyNavigation(false);
    setAutoScroll(false); // a row under the pointer stays there while it is pressed
    setVerticalScrollMode(ScrollPerPixel);
    setHorizontalScrollMode(ScrollPerPixel);
    setMouseTracking(true);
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
    for (int column = 0; column < venueColumns; ++column) left -= widthOf(VenueColumn(column));
    const int share = std::max(scaled(104), int(left / 3.2));
    for (int column = 0; column < venueColumns; ++column) {
        const int width = widthOf(VenueColumn(column));
        setColumnWidth(column, width > 0 ? width : share);
    }
    setColumnWidth(int(VenueColumn::Name), std::max(int(share * 1.2), left - 2 * share));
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

// ---- pointer ----

VenueTable::Place VenueTable::placeAt(const QPoint &position) const {
    const QModelIndex index = indexAt(position);
    if (!index.isValid()) return {};
    const VenueCell cell = venues->cell(index);
    const QRect box = visualRect(index);
    const bool isControl =
        cell.kind == VenueCell::Tick || cell.kind == VenueCell::Busy ||
        (cell.kind == VenueCell::Button && buttonBox(box, VenueColumn(index.column()), cell.text).contains(position));
    return {index, isControl};
}

void VenueTable::hover(Place place) {
    if (place == hovered) return;
    viewport()->setCursor(place.cell.isValid() && !isReadOnly ? Qt::PointingHandCursor : Qt::ArrowCursor);
    hovered = std::move(place);
    viewport()->update();
}

QString VenueTable::toolTipAt(const QModelIndex &index) const {
    if (!index.isValid()) return {};
    const VenueCell cell = venues->cell(index);
    if (!cell.toolTip.isEmpty() || cell.kind != VenueCell::Text) return cell.toolTip;
    const double width = inside(visualRect(index)).width();
    const bool isCut = linesOf(cell.text, textLook({}), width, 0).size() > mostLines(VenueColumn(index.column()));
    return isCut ? cell.text : QString();
}

bool VenueTable::viewportEvent(QEvent *event) {
    if (event->type() == QEvent::Leave) hover({});
    if (event->type() != QEvent::ToolTip) return QTableView::viewportEvent(event);
    const auto &help = static_cast<QHelpEvent &>(*event);
    const QModelIndex index = indexAt(help.pos());
    showToolTip(help, toolTipAt(index), viewport(), visualRect(index));
    return true;
}

void VenueTable::scrollContentsBy(int dx, int dy) {
    QTableView::scrollContentsBy(dx, dy);
    if (hovered.cell.isValid()) hover(placeAt(viewport()->mapFromGlobal(QCursor::pos())));
}

void VenueTable::mousePressEvent(QMouseEvent *event) {
    byKeyboard = false;
    pressed = event->button() == Qt::LeftButton ? placeAt(event->pos()) : Place();
    setCurrentIndex(indexAt(event->pos()));
    viewport()->update();
}

void VenueTable::mouseMoveEvent(QMouseEvent *event) { hover(placeAt(event->pos())); }

void VenueTable::mouseReleaseEvent(QMouseEvent *event) {
    const Place place = std::exchange(pressed, {});
    if (place.cell.isValid() && place == placeAt(event->pos())) act(place.cell, place.isControl);
}

void VenueTable::wheelEvent(QWheelEvent *event) {
    if (isScrolledPast(viewport())) return event->ignore();
    QTableView::wheelEvent(event);
}

// ---- keyboard ----

void VenueTable::keyPressEvent(QKeyEvent *event) {
    byKeyboard = true;
    const QModelIndex current = currentIndex();
    const int key = event->key();
    if (key == Qt::Key_Up && current.row() <= 0) return header->setFocus(Qt::TabFocusReason);
    if (key == Qt::Key_Return || key == Qt::Key_Enter || key == Qt::Key_Space) {
        if (!current.isValid()) return;
        const auto kind = venues->cell(current).kind;
        return act(current, kind == VenueCell::Tick || kind == VenueCell::Button || kind == VenueCell::Busy);
    }
    QTableView::keyPressEvent(event);
    if (currentIndex() != current) scrollTo(currentIndex());
    viewport()->update();
}

void VenueTable::focusInEvent(QFocusEvent *event) {
    byKeyboard = event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
    if (byKeyboard && !viewport()->rect().intersects(visualRect(currentIndex())))
        setCurrentIndex(venues->index(std::max(0, rowAt(0)), int(VenueColumn::Name)));
    QTableView::focusInEvent(event);
}

// ---- what they do ----

void VenueTable::act(const QModelIndex &index, bool isControl) {
    if (isReadOnly) return;
    const Shared<Venue> venue = venues->venue(index);
    if (!isControl) return openVenue(venue);
    const VenueCell cell = venues->cell(index);
    if (cell.kind == VenueCell::Tick) return toggleSaved(venue, cell.isTicked);
    if (cell.kind != VenueCell::Button) return;
    const auto lookUp = VenueColumn(index.column()) == VenueColumn::Coordinates ? &lookUpLocation : &lookUpCapacity;
    (void)lookUp(scope, this, tourId, venue);
}

void VenueTable::toggleSaved(const Shared<Venue> &venue, bool isSaved) {
    if (isSaved) return (void)deleteVenue(scope, this, tourId, venue->key());
    showSnackBar({.text = "Checking that the venue is still in business...",
                  .background = &AppTheme::primary,
                  .foreground = &AppTheme::onPrimary,
                  .duration = std::chrono::seconds(2),
                  .context = this});
    (void)saveVenue(scope, this, tourId, venue);
}

// ---- how they look ----

void VenueTable::paintCell(QPainter &painter, const QRect &box, const QModelIndex &index) const {
    const AppTheme &theme = AppTheme::current();
    const Venue &venue = *venues->venue(index);
    const auto column = VenueColumn(index.column());
    const VenueCell cell = venues->cell(index);
    const bool isFestival = tour && isFestivalDuring(*tour, venue);
    const bool isRowHovered = hovered.cell.isValid() && hovered.cell.row() == index.row() && !isReadOnly;
    const bool isControlHovered = isRowHovered && hovered.isControl && hovered.cell.column() == index.column();
    const Qt::Alignment alignment = alignmentOf(column);
    const auto ink = [&](const QColor &color) { return isFestival ? QColor(Qt::white) : color; };

    if (isFestival)
        painter.fillRect(box, withOpacity(festivalGreen, 0.85));
    else if (index.row() % 2 == 1)
        painter.fillRect(box, withOpacity(theme.onSurface, 0.05));
    if (isRowHovered) painter.fillRect(box, withOpacity(theme.primary, 0.08));

    switch (cell.kind) {
    case VenueCell::Text: {
        TextStyle style = textLook(ink(theme.text), 14, column == VenueColumn::Score ? 600 : 400);
        if (column == VenueColumn::Name) style.weight = isFestival ? 700 : 500;
        QList<Line> lines;
        for (const QString &line : linesOf(cell.text, style, inside(box).width(), mostLines(column)))
            lines << Line{line, style};
        if (column == VenueColumn::Name && venue.isFestival) {
            double size = 11;
            for (const QString &line : festivalLines(venue))
                lines << Line{line, textLook(ink(theme.selectedTab), std::exchange(size, 10), size == 11 ? 700 : 400)};
        }
        paintLines(painter, inside(box), lines, alignment);
        break;
    }
    case VenueCell::Estimate: {
        const TextStyle style = textLook(ink(theme.text));
        paintText(painter, inside(box), cell.text, style, alignment);
        const double width = QFontMetricsF(style.font()).horizontalAdvance(cell.text) + Space::s;
        QRect mark = iconBox(box, alignment, scaled(16));
        mark.moveLeft(std::min(mark.left() + int(width), inside(box).right() - mark.width()));
        paintIcon(painter, AppIcon::warning, mark, StateColor::pending);
        break;
    }
    case VenueCell::Tick: {
        QStyleOptionButton mark;
        mark.rect = iconBox(box, Qt::AlignCenter, scaled(18));
        if (isFestival) paintBox(painter, mark.rect, {.fill = theme.surface, .radius = Radius::small});
        mark.state.setFlag(QStyle::State_Enabled, !isReadOnly);
        mark.state.setFlag(QStyle::State_MouseOver, isControlHovered);
        mark.state |= cell.isTicked ? QStyle::State_On : QStyle::State_Off;
        style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &mark, &painter, this);
        break;
    }
    case VenueCell::Button: {
        const QRect button = buttonBox(box, column, cell.text);
        if (isControlHovered)
            paintBox(painter, button, {.fill = withOpacity(theme.primary, 0.16), .radius = Radius::medium});
        paintText(painter, button, cell.text, buttonText(isReadOnly ? theme.disabled : ink(theme.textButton)));
        break;
    }
    case VenueCell::Busy:
        paintSpinner(painter, iconBox(box, column == VenueColumn::Saved ? Qt::AlignCenter : alignment),
                     ink(theme.primary), turningPhase(viewport()));
        break;
    case VenueCell::Failure:
        paintText(painter, inside(box), cell.text, textLook(ink(theme.error)), alignment);
        break;
    case VenueCell::Mark:
        paintIcon(painter, AppIcon::place, iconBox(box, alignment), ink(StateColor::sure));
        break;
    }
    if (byKeyboard && hasFocus() && index == currentIndex())
        paintBox(painter, box.adjusted(3, 6, -3, -6),
                 {.border = ink(theme.selectedTab), .radius = Radius::medium, .borderWidth = 2});
}
