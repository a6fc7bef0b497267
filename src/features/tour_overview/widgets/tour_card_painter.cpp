#include "features/tour_overview/widgets/tour_card_painter.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/shadow.h"

#include <QFontMetricsF>

namespace {

constexpr int cardHeight = 92, gap = 10;
constexpr double barWidth = 4, barHeight = 48;
constexpr auto left = Qt::AlignLeft | Qt::AlignVCenter;

double widthOf(const QString &text, const TextStyle &style) {
    return std::ceil(QFontMetricsF(style.font()).horizontalAdvance(text)) + 1;
}

void paintGround(QPainter &painter, const QRectF &box, const TourCardLook &look) {
    const AppTheme &theme = AppTheme::current();
    for (const BoxShadow &shadow : look.isSelected ? AppStyles::shadowPrimaryGlow() : AppStyles::shadowSubtle())
        paintShadow(painter, box, Radius::card, shadow);
    QColor fill = AppColors::cardBackground();
    if (look.isSelected) fill = blend(fill, withOpacity(theme.primary, theme.isDark() ? 0.12 : 0.08));
    if (look.isHovered) fill = blend(fill, withOpacity(theme.onSurface, 0.04));
    const bool isMarked = look.isFocused || look.isSelected;
    paintBox(painter, box,
             {.fill = fill,
              .border = look.isFocused    ? theme.selectedTab
                        : look.isSelected ? theme.primary
                                          : AppColors::divider(),
              .radius = Radius::card,
              .borderWidth = look.isFocused ? 2
                             : isMarked     ? 1.5
                                            : 1});
}

void paintBadge(QPainter &painter, const QRectF &box, Generation generation) {
    const AppTheme &theme = AppTheme::current();
    const bool hasFailed = generation == Generation::Failed;
    paintBox(painter, box, {.fill = withOpacity(hasFailed ? theme.error : theme.primary, 0.15), .radius = 4});
    paintText(painter, box, wordOf(generation),
              {.size = 10, .weight = 600, .color = hasFailed ? AppColors::errorText() : theme.selectedTab});
}

void paintName(QPainter &painter, QRectF line, const TourCardLook &look) {
    const TextStyle style{.size = 16, .weight = look.isSelected ? 700 : 600, .color = AppTheme::current().text};
    if (look.generation != Generation::None) {
        const double badge = widthOf(wordOf(look.generation), {.size = 10, .weight = 600}) + 2 * Space::s;
        const double name = std::min(widthOf(look.tour.name, style), line.width() - badge - Space::s);
        const double height = scaled(18);
        paintBadge(painter, {line.left() + name + Space::s, line.center().y() - height / 2, badge, height},
                   look.generation);
        line.setWidth(name);
    }
    paintText(painter, line, look.tour.name, style, left);
}

void paintLine(QPainter &painter, const QRectF &line, AppIcon icon, const QString &text) {
    const double side = scaled(14);
    paintIcon(painter, icon, {line.left(), line.center().y() - side / 2, side, side}, AppColors::subtleText());
    paintText(painter, line.adjusted(side + 6, 0, 0, 0), text, {.size = 13, .color = AppColors::subtleText()}, left);
}

// Answers how much room they take.
double paintCounts(QPainter &painter, const QRectF &box, const QStringList &counts) {
    const TextStyle style{.size = 11, .weight = 500, .color = AppColors::subtleText()};
    const double line = scaled(19), side = scaled(12);
    double widest = 0;
    for (const QString &count : counts) widest = std::max(widest, widthOf(count, style));
    if (counts.isEmpty()) return 0;
    double top = box.center().y() - line * double(counts.size()) / 2;
    for (const QString &count : counts) {
        const AppIcon icon = count.contains("show")    ? AppIcon::show
                             : count.contains("venue") ? AppIcon::stadium
                                                       : AppIcon::globe;
        const double width = widthOf(count, style);
        const QRectF text(box.right() - width, top, width, line);
        paintText(painter, text, count, style, left);
        paintIcon(painter, icon, {text.left() - side - 4, text.center().y() - side / 2, side, side}, style.color);
        top += line;
    }
    return widest + side + 4 + Space::l;
}

} // namespace

int tourCardRowHeight() { return scaled(cardHeight) + gap; }

void paintTourCard(QPainter &painter, const QRectF &row, const TourCardLook &look) {
    const QRectF box = row.adjusted(besideCards, 2, -besideCards, 2 - gap);
    const AppTheme &theme = AppTheme::current();
    paintGround(painter, box, look);
    const QColor bar = look.isCompleted ? (theme.isDark() ? 0xFF94A3B8 : 0xFF64748B) : 0xFF34D399;
    paintBox(painter, {box.left() + Space::l, box.center().y() - barHeight / 2, barWidth, barHeight},
             {.fill = bar, .radius = 2});

    const double side = scaled(22);
    const QRectF chevron(box.right() - Space::m - side, box.center().y() - side / 2, side, side);
    paintIcon(painter, AppIcon::chevronRight, chevron, look.isSelected ? theme.selectedTab : AppColors::subtleText());

    QRectF text = box.adjusted(Space::l + barWidth + 14, 0, -(box.right() - chevron.left() + Space::s), 0);
    text.setRight(text.right() - paintCounts(painter, text, look.counts));
    const bool hasArtist = !look.tour.artist.isEmpty();
    const double head = scaled(26), line = scaled(21);
    double top = box.center().y() - (head + (hasArtist ? 2 : 1) * line) / 2;
    paintName(painter, {text.left(), top, text.width(), head}, look);
    top += head;
    if (hasArtist) {
        paintLine(painter, {text.left(), top, text.width(), line}, AppIcon::person, look.tour.artist);
        top += line;
    }
    paintLine(painter, {text.left(), top, text.width(), line}, AppIcon::calendar, look.dates);
}
