#include "features/workspace/presentation/tour_tile.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/utils/formatters.h"
#include "features/tours/domain/tour_colors.h"

#include <QFontMetricsF>

namespace {

constexpr int gap = 6, height = 54, square = 42;

TextStyle nameStyle() { return {.size = 14, .weight = 600, .color = AppTheme::current().text}; }
TextStyle badgeStyle(Generation generation) {
    const AppTheme &theme = AppTheme::current();
    return {.size = 10.5,
            .weight = 700,
            .color = generation == Generation::Failed ? AppColors::errorText() : theme.selectedTab};
}

double badgeWidth(Generation generation) {
    if (generation == Generation::None) return 0;
    return QFontMetricsF(badgeStyle(generation).font()).horizontalAdvance(wordOf(generation)) + 2 * Space::s;
}

QRectF boxOf(const QRectF &row) { return row.adjusted(Space::m, 0, -Space::m, -gap); }

QRectF textBox(const QRectF &row, Generation generation) {
    const double badge = badgeWidth(generation);
    return boxOf(row).adjusted(Space::xl, 0,
                               tileMenuBox(row).left() - boxOf(row).right() - (badge ? badge + Space::s : 0), 0);
}

QRectF centered(const QRectF &box, QSizeF size) {
    return {box.center().x() - size.width() / 2, box.center().y() - size.height() / 2, size.width(), size.height()};
}

struct Accent { // of the selected tour: how much of it shows
    double fill, border;
};

void paintGround(QPainter &painter, const QRectF &box, const TourTile &tile, Accent accent) {
    const AppTheme &theme = AppTheme::current();
    const QColor card = AppColors::cardBackground();
    const QColor resting = tile.isHovered ? blend(card, withOpacity(theme.onSurface, 0.04)) : card;
    paintBox(painter, box,
             {.fill = tile.isSelected ? withOpacity(theme.primary, accent.fill) : resting,
              .border = tile.isFocused    ? theme.selectedTab
                        : tile.isSelected ? withOpacity(theme.primary, accent.border)
                                          : AppColors::divider(),
              .radius = Radius::control,
              .borderWidth = tile.isFocused    ? 2
                             : tile.isSelected ? 1.5
                                               : 1.0});
}

void paintColor(QPainter &painter, const QRectF &box, const TourTile &tile) {
    const TourColor *color = tourColor(tile.tour.color);
    const QColor fill = tile.isSelected ? AppTheme::current().primary
                                        : withOpacity(color ? QColor::fromRgba(color->argb) : QColor(Qt::gray), 0.5);
    paintBox(painter, {box.left() + 10, box.center().y() - 16, 3.5, 32}, {.fill = fill, .radius = 2});
}

void paintNames(QPainter &painter, const QRectF &box, const Tour &tour) {
    constexpr auto left = Qt::AlignLeft | Qt::AlignVCenter;
    if (tour.artist.isEmpty()) return paintText(painter, box, tour.name, nameStyle(), left);
    const double line = scaled(18);
    paintText(painter, {box.left(), box.center().y() - line, box.width(), line}, tour.name, nameStyle(), left);
    paintText(painter, {box.left(), box.center().y() + 1, box.width(), line}, tour.artist,
              {.size = 12, .color = AppColors::subtleText()}, left);
}

void paintBadge(QPainter &painter, const QRectF &row, Generation generation) {
    const double width = badgeWidth(generation), high = scaled(20);
    const QRectF badge(tileMenuBox(row).left() - width, boxOf(row).center().y() - high / 2, width, high);
    const AppTheme &theme = AppTheme::current();
    paintBox(painter, badge,
             {.fill = withOpacity(generation == Generation::Failed ? theme.error : theme.primary, 0.15), .radius = 6});
    paintText(painter, badge, wordOf(generation), badgeStyle(generation));
}

void paintMenuButton(QPainter &painter, const QRectF &box, const TourTile &tile) {
    const AppTheme &theme = AppTheme::current();
    if (tile.hasMenu && tile.isMenuHovered)
        paintBox(painter, box, {.fill = withOpacity(theme.onSurface, 0.08), .radius = box.width() / 2});
    const double side = scaled(18);
    paintIcon(painter, AppIcon::more, centered(box, {side, side}),
              tile.hasMenu ? AppColors::subtleText() : theme.disabled);
}

} // namespace

int tileRowHeight(bool isCollapsed) { return isCollapsed ? square + Space::s : scaled(height) + gap; }

QRectF tileMenuBox(const QRectF &row) {
    const QRectF box = boxOf(row);
    const double side = scaled(30);
    return {box.right() - side - Space::xs, box.center().y() - side / 2, side, side};
}

void paintTile(QPainter &painter, const QRectF &row, const TourTile &tile) {
    const QRectF box = boxOf(row);
    paintGround(painter, box, tile, {AppTheme::current().isDark() ? 0.12 : 0.08, 0.6});
    paintColor(painter, box, tile);
    paintNames(painter, textBox(row, tile.generation), tile.tour);
    if (tile.generation != Generation::None) paintBadge(painter, row, tile.generation);
    paintMenuButton(painter, tileMenuBox(row), tile);
}

void paintCollapsedTile(QPainter &painter, const QRectF &row, const TourTile &tile) {
    const QRectF box = centered(row.adjusted(0, 0, 0, -Space::s), {square, square});
    const AppTheme &theme = AppTheme::current();
    paintGround(painter, box, tile, {theme.isDark() ? 0.18 : 0.12, 1});
    paintText(painter, box, tourInitials(tile.tour.name),
              {.size = 12,
               .weight = 700,
               .letterSpacing = 0.5,
               .color = tile.isSelected ? theme.selectedTab : AppColors::subtleText()});
}

bool isNameCut(const QRectF &row, const TourTile &tile) {
    return QFontMetricsF(nameStyle().font()).horizontalAdvance(tile.tour.name) >
           textBox(row, tile.generation).width() + 0.5;
}
