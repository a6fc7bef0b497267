#include "features/itinerary/widgets/itinerary_month.h"

#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/tool_tip.h"
#include "features/itinerary/widgets/day_colors.h"

#include <QApplication>
#include <QHelpEvent>
#include <QMouseEvent>

namespace {

constexpr int compactWindow = 600, chipHeight = 17, numberSide = 22, mostDots = 4;
constexpr int inkLight = 115; // per cent of its colour, so that text can be read on a tint of it

QRectF insideOf(const QRectF &cell) { return cell.adjusted(2, 2, -2, -2); }

QRectF chipOf(const QRectF &box, int chip) {
    const double height = chipHeight * textScale();
    return {box.left() + 3, box.top() + (numberSide + 3) * textScale() + chip * (height + 2), box.width() - 6, height};
}
QRectF messagesIn(const QRectF &chip) {
    return {chip.right() - chip.height(), chip.top(), chip.height(), chip.height()};
}
QRectF stateIcon(const QRectF &box, int place) { // from the right
    const double side = 14 * textScale();
    return {box.right() - 4 - side * (place + 1), box.top() + 4, side, side};
}

const QColor &colorOf(const CalendarEntry &entry) { return colorsOf(entry.activity, entry.isConfirmed).calendar; }

} // namespace

ItineraryMonth::ItineraryMonth(QWidget *parent)
    : MonthGrid({.weekdays = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"}, .fixedHeight = false, .cellWidth = 120},
                parent) {}

bool ItineraryMonth::isCompact() const { return window()->width() < compactWindow; }

void ItineraryMonth::setEntries(const CalendarEntries &now) {
    entries = now;
    updateGeometry();
    update();
}

void ItineraryMonth::mark(std::optional<qint64> nowCarried, std::optional<qint64> nowTarget) {
    carried = nowCarried;
    target = nowTarget;
    update();
}

const CalendarEntry *ItineraryMonth::entryOn(QDate date) const {
    const auto found = entries.constFind(date);
    return found == entries.cend() ? nullptr : &found->first();
}

QString ItineraryMonth::textOf(qint64 day) const {
    for (const auto &onDate : entries)
        for (const CalendarEntry &entry : onDate)
            if (entry.day == day) return entry.text;
    return {};
}

const CalendarEntry *ItineraryMonth::entryAt(QPointF position) const {
    const auto cell = cellAt(position);
    return cell ? entryOn(QDate::fromJulianDay(*cell)) : nullptr;
}

// As high as the fullest date of the month needs.
int ItineraryMonth::rowHeight() const {
    qsizetype most = 0;
    for (auto day = entries.lowerBound(month); day != entries.end() && day.key() < month.addMonths(1); ++day)
        most = std::max(most, day->size());
    const int needed = isCompact() || most < 2 ? 68 : most == 2 ? 70 : 84;
    return int(needed * textScale());
}

bool ItineraryMonth::isAllowed(int cell) const { return entryOn(QDate::fromJulianDay(cell)); }

// ---- painting ----

void ItineraryMonth::paintCell(QPainter &painter, int cell, const QRectF &cellBox, bool isHovered) {
    const QDate date = QDate::fromJulianDay(cell);
    const QRectF box = insideOf(cellBox);
    const AppTheme &theme = AppTheme::current();
    const QList<CalendarEntry> onDate = entries.value(date);
    const CalendarEntry *first = onDate.isEmpty() ? nullptr : &onDate.first();
    const bool isToday = date == today, isTarget = first && target == first->day;
    const QColor accent = first ? colorOf(*first) : StateColor::done;

    painter.save();
    if (first && carried == first->day) painter.setOpacity(0.3);
    if (isHovered && !carried) { // comes a little nearer
        painter.translate(box.center());
        painter.scale(1.02, 1.02);
        painter.translate(-box.center());
    }
    paintBox(painter, box,
             {.fill = first ? withOpacity(accent, 0.08) : withOpacity(theme.card, 0.4),
              .border = isTarget  ? theme.primary
                        : isToday ? accent
                        : first   ? withOpacity(accent, 0.3)
                                  : withOpacity(theme.divider, 0.3),
              .radius = 6,
              .borderWidth = isTarget                                   ? 2.5
                             : isToday || (first && first->isConfirmed) ? 1.5
                                                                        : 1.});
    paintNumber(painter, box, date, accent);
    if (first && isCompact()) paintDots(painter, box, onDate);
    if (first && !isCompact()) {
        if (first->isShow) paintStates(painter, box, *first);
        paintChips(painter, box, onDate);
    }
    painter.restore();
}

void ItineraryMonth::paintNumber(QPainter &painter, const QRectF &box, QDate date, const QColor &accent) const {
    const double side = numberSide * textScale();
    const QRectF place(box.left() + 2, box.top() + 2, side, side);
    const bool isToday = date == today;
    if (isToday) paintBox(painter, place, {.fill = accent, .radius = side / 2});
    const bool isBright = accent == StateColor::sure || accent == StateColor::done;
    paintText(painter, place, QString::number(date.day()),
              {.size = 11,
               .weight = 700,
               .color = !isToday   ? withOpacity(AppTheme::current().text, 0.85)
                        : isBright ? QColor(Qt::black)
                                   : QColor(Qt::white)});
}

void ItineraryMonth::paintStates(QPainter &painter, const QRectF &box, const CalendarEntry &entry) const {
    if (box.width() < 64 * textScale()) return; // no room beside the number
    paintIcon(painter, entry.isConfirmed ? AppIcon::check : AppIcon::close, stateIcon(box, 0).adjusted(1, 1, -1, -1),
              entry.isConfirmed ? StateColor::sure : StateColor::pending);
    paintIcon(painter, AppIcon::mail, stateIcon(box, 1).adjusted(2, 2, -2, -2),
              entry.isContacted ? StateColor::sure : StateColor::missing);
}

void ItineraryMonth::paintChips(QPainter &painter, const QRectF &box, const QList<CalendarEntry> &onDate) const {
    const bool isDark = AppTheme::current().isDark();
    for (int i = 0; i < std::min<int>(2, int(onDate.size())); ++i) {
        const CalendarEntry &entry = onDate[i];
        const QRectF chip = chipOf(box, i);
        const QColor ink =
            isDark ? colorOf(entry).lighter(inkLight) : colorsOf(entry.activity, entry.isConfirmed).calendarText;
        const bool hasMessages = i == 0 && entry.isShow;
        paintBox(painter, chip, {.fill = withOpacity(colorOf(entry), 0.2), .radius = 3});
        paintText(painter, chip.adjusted(4, 0, hasMessages ? -chip.height() : -4, 0), entry.text,
                  {.size = 9.5, .weight = 600, .color = ink}, Qt::AlignLeft | Qt::AlignVCenter);
        if (hasMessages) paintIcon(painter, AppIcon::forum, messagesIn(chip).adjusted(3, 3, -3, -3), ink);
    }
    if (onDate.size() > 2)
        paintText(painter, chipOf(box, 2), QString("+%1 more").arg(onDate.size() - 2),
                  {.size = 9, .color = AppTheme::current().hint}, Qt::AlignLeft | Qt::AlignTop);
}

void ItineraryMonth::paintDots(QPainter &painter, const QRectF &box, const QList<CalendarEntry> &onDate) const {
    const int count = std::min<int>(mostDots, int(onDate.size()));
    double x = box.center().x() - (count * 9 - 3) / 2.;
    for (int i = 0; i < count; ++i, x += 9)
        paintBox(painter, {x, box.top() + (numberSide + 10) * textScale(), 6, 6},
                 {.fill = colorOf(onDate[i]), .radius = 3});
}

QPixmap ItineraryMonth::pictureOf(const CalendarEntry &entry) const {
    const AppTheme &theme = AppTheme::current();
    const QSize size(scaled(96), scaled(40));
    QPixmap picture(size * devicePixelRatioF());
    picture.setDevicePixelRatio(devicePixelRatioF());
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    paintBox(painter, {QPointF(), size}, {.fill = theme.card, .radius = Radius::medium});
    paintText(painter, QRectF({6, 0}, size - QSize(12, 0)), entry.text,
              {.size = 11, .weight = 700, .color = theme.selectedTab});
    return picture;
}

// ---- pointer ----

bool ItineraryMonth::event(QEvent *event) {
    if (event->type() != QEvent::ToolTip) return MonthGrid::event(event);
    const auto *help = static_cast<QHelpEvent *>(event);
    const auto cell = cellAt(help->pos());
    const CalendarEntry *entry = cell ? entryOn(QDate::fromJulianDay(*cell)) : nullptr;
    if (!entry) return true;
    const QRectF box = insideOf(boxOf(*cell));
    const bool hasStates = entry->isShow && !isCompact();
    const std::pair<QRectF, const char *> states[] = {
        {stateIcon(box, 0), entry->isConfirmed ? "Show Confirmed" : "Unconfirmed"},
        {stateIcon(box, 1), entry->isContacted ? "Contacted" : "Not Contacted"}};
    for (const auto &[place, text] : states)
        if (hasStates && place.contains(help->pos())) {
            showToolTip(*help, text, this, place.toAlignedRect());
            return true;
        }
    showToolTip(*help, entry->text, this, box.toAlignedRect());
    return true;
}

void ItineraryMonth::resizeEvent(QResizeEvent *event) {
    MonthGrid::resizeEvent(event);
    updateGeometry(); // a narrow window has lower rows
}

void ItineraryMonth::mousePressEvent(QMouseEvent *event) {
    if (event->button() == Qt::LeftButton) pressedAt = event->position();
}

void ItineraryMonth::mouseMoveEvent(QMouseEvent *event) {
    MonthGrid::mouseMoveEvent(event);
    if (!pressedAt || !(event->buttons() & Qt::LeftButton)) return;
    if ((event->position() - *pressedAt).manhattanLength() < QApplication::startDragDistance()) return;
    const CalendarEntry *entry = entryAt(*pressedAt);
    pressedAt.reset();
    if (entry) grabbed(*entry, event->globalPosition().toPoint());
}

void ItineraryMonth::mouseReleaseEvent(QMouseEvent *event) {
    const bool isClick = pressedAt.has_value();
    pressedAt.reset();
    const auto cell = cellAt(event->position());
    const CalendarEntry *entry = entryAt(event->position());
    if (!isClick || event->button() != Qt::LeftButton || !entry) return;
    const bool isOnMessages =
        entry->isShow && !isCompact() && messagesIn(chipOf(insideOf(boxOf(*cell)), 0)).contains(event->position());
    (isOnMessages ? messagesOpened : opened)(entry->day);
}

void ItineraryMonth::keyPressEvent(QKeyEvent *event) {
    const CalendarEntry *entry = entryOn(focused);
    if (event->key() == Qt::Key_Space && entry) return pickedUp(entry->day);
    MonthGrid::keyPressEvent(event);
}
