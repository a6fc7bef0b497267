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

TextStyle styleOfName(const TourCardLook &look) {
    return {.size = 16, .weight = look.isSelected ? 700 : 600, .color = AppTheme::current().text};
}

void paintName(QPainter &painter, QRectF line, const TourCardLook &look) {
    const TextStyle style = styleOfName(look);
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

TextStyle styleOfCounts() { return {.size = 11, .weight = 500, .color = AppColors::subtleText()}; }

double roomForCounts(const QStringList &counts) {
    double widest = 0;
    for (const QString &count : counts) widest = std::max(widest, widthOf(count, styleOfCounts()));
    return counts.isEmpty() ? 0 : widest + scaled(12) + 4 + Space::l;
}

void paintCounts(QPainter &painter, const QRectF &box, const QStringList &counts) {
    const TextStyle style = styleOfCounts();
    const double line = scaled(19), side = scaled(12);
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
}

QRectF cardIn(const QRectF &row) { return row.adjusted(besideCards, 2, -besideCards, 2 - gap); }

QRectF chevronIn(const QRectF &card) {
    const double side = scaled(22);
    return {card.right() - Space::m - side, card.center().y() - side / 2, side, side};
}

QRectF textsIn(const QRectF &card) { // with the counts
    return card.adjusted(Space::l + barWidth + 14, 0, -(card.right() - chevronIn(card).left() + Space::s), 0);
}

} // namespace

int tourCardRowHeight() { return scaled(cardHeight) + gap; }

void paintTourCard(QPainter &painter, const QRectF &row, const TourCardLook &look) {
    const QRectF box = cardIn(row);
    const AppTheme &theme = AppTheme::current();
    paintGround(painter, box, look);
    const QColor bar = look.isCompleted ? (theme.isDark() ? 0xFF94A3B8 : 0xFF64748B) : 0xFF34D399;
    paintBox(painter, {box.left() + Space::l, box.center().y() - barHeight / 2, barWidth, barHeight},
             {.fill = bar, .radius = 2});

    paintIcon(painter, AppIcon::chevronRight, chevronIn(box),
              look.isSelected ? theme.selectedTab : AppColors::subtleText());

    QRectF text = textsIn(box);
    paintCounts(painter, text, look.counts);
    text.setRight(text.right() - roomForCounts(look.counts));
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

bool isNameCut(const QRectF &row, const TourCardLook &look) {
    return widthOf(look.tour.name, styleOfName(look)) > textsIn(cardIn(row)).width() - roomForCounts(look.counts);
}
