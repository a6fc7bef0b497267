#include "features/venues/widgets/venue_cell_painter.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/motion.h"
#include "core/theme/paint.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/tours/domain/venue.h"

#include <QStyleOptionButton>

namespace {

const QColor festivalGreen = 0xFF065F46;

int mostLines(VenueColumn column) { return column == VenueColumn::Name || column == VenueColumn::Location ? 2 : 1; }

Qt::Alignment alignmentOf(VenueColumn column) {
    return column == VenueColumn::Coordinates ? Qt::AlignCenter : Qt::AlignLeft | Qt::AlignVCenter;
}

QRect inside(const QRect &cell) { return cell.adjusted(Space::s, 0, -Space::s, 0); }

QRect iconBox(const QRect &cell, Qt::Alignment alignment, int side = 20) {
    return QStyle::alignedRect(Qt::LeftToRight, alignment, {scaled(side), scaled(side)}, inside(cell));
}

TextStyle textLook(QColor color, double size = 14, int weight = 400) {
    return {.size = size, .weight = weight, .color = color};
}

TextStyle buttonText(QColor color) { return textLook(color, 13, 600); }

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

} // namespace

VenueCellPainter::VenueCellPainter(QPainter &painter, const QWidget &surface, const QRect &box, VenueColumn column,
                                   const VenueCellState &state)
    : painter(painter), surface(surface), box(box), column(column), state(state) {}

QRect VenueCellPainter::buttonIn(const QRect &box, VenueColumn column, const QString &text) {
    const int width = int(std::ceil(QFontMetricsF(buttonText({}).font()).horizontalAdvance(text))) + 2 * Space::s;
    return QStyle::alignedRect(Qt::LeftToRight, alignmentOf(column), {width, scaled(36)}, box);
}

bool VenueCellPainter::isCut(const QRect &box, VenueColumn column, const QString &text) {
    return linesOf(text, textLook({}), inside(box).width(), 0).size() > mostLines(column);
}

void VenueCellPainter::paint(const Venue &venue, const VenueCell &cell) const {
    const AppTheme &theme = AppTheme::current();
    const Qt::Alignment alignment = alignmentOf(column);
    showGround();
    switch (cell.kind) {
    case VenueCell::Text:
        showText(venue, cell.text);
        break;
    case VenueCell::Estimate:
        showEstimate(cell.text);
        break;
    case VenueCell::Tick:
        showTick(cell.isTicked);
        break;
    case VenueCell::Button:
        showButton(cell.text);
        break;
    case VenueCell::Busy:
        paintSpinner(painter, iconBox(box, column == VenueColumn::Saved ? Qt::AlignCenter : alignment),
                     ink(theme.primary), turningPhase(&surface));
        break;
    case VenueCell::Failure:
        paintText(painter, inside(box), cell.text, textLook(ink(AppColors::errorText())), alignment);
        break;
    case VenueCell::Mark:
        paintIcon(painter, AppIcon::place, iconBox(box, alignment), ink(StateColor::sure));
        break;
    }
    if (state.isReached)
        paintBox(painter, box.adjusted(3, 6, -3, -6),
                 {.border = ink(theme.selectedTab), .radius = Radius::medium, .borderWidth = 2});
}

void VenueCellPainter::showGround() const {
    const AppTheme &theme = AppTheme::current();
    if (state.isFestival)
        painter.fillRect(box, withOpacity(festivalGreen, 0.85));
    else if (state.isOddRow)
        painter.fillRect(box, withOpacity(theme.onSurface, 0.05));
    if (state.isRowHovered) painter.fillRect(box, withOpacity(theme.primary, 0.08));
}

void VenueCellPainter::showText(const Venue &venue, const QString &text) const {
    const AppTheme &theme = AppTheme::current();
    TextStyle style = textLook(ink(theme.text), 14, column == VenueColumn::Score ? 600 : 400);
    if (column == VenueColumn::Name) style.weight = state.isFestival ? 700 : 500;
    QList<Line> lines;
    for (const QString &line : linesOf(text, style, inside(box).width(), mostLines(column))) lines << Line{line, style};
    if (column == VenueColumn::Name) {
        TextStyle small = textLook(ink(theme.selectedTab), 11, 700);
        for (const QString &line : festivalLines(venue)) {
            lines << Line{line, small};
            small = textLook(small.color, 10);
        }
    }
    paintLines(painter, inside(box), lines, alignmentOf(column));
}

void VenueCellPainter::showEstimate(const QString &text) const {
    const TextStyle style = textLook(ink(AppTheme::current().text));
    paintText(painter, inside(box), text, style, alignmentOf(column));
    const double width = QFontMetricsF(style.font()).horizontalAdvance(text) + Space::s;
    QRect mark = iconBox(box, alignmentOf(column), 16);
    mark.moveLeft(std::min(mark.left() + int(width), inside(box).right() - mark.width()));
    paintIcon(painter, AppIcon::warning, mark, StateColor::pending);
}

void VenueCellPainter::showTick(bool isTicked) const {
    QStyleOptionButton mark;
    mark.rect = iconBox(box, Qt::AlignCenter, 18);
    if (state.isFestival) paintBox(painter, mark.rect, {.fill = AppTheme::current().surface, .radius = Radius::small});
    mark.state.setFlag(QStyle::State_Enabled, !state.isReadOnly);
    mark.state.setFlag(QStyle::State_MouseOver, state.isControlHovered);
    mark.state |= isTicked ? QStyle::State_On : QStyle::State_Off;
    surface.style()->drawPrimitive(QStyle::PE_IndicatorCheckBox, &mark, &painter, &surface);
}

void VenueCellPainter::showButton(const QString &text) const {
    const AppTheme &theme = AppTheme::current();
    const QRect button = buttonIn(box, column, text);
    if (state.isControlHovered)
        paintBox(painter, button, {.fill = withOpacity(theme.primary, 0.16), .radius = Radius::medium});
    paintText(painter, button, text, buttonText(state.isReadOnly ? theme.disabled : ink(theme.textButton)));
}
