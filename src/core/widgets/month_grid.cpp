#include "core/widgets/month_grid.h"

#include "core/theme/app_colors.h"
#include "core/theme/paint.h"

QDate monthOf(QDate day) { return {day.year(), day.month(), 1}; }

MonthGrid::MonthGrid(MonthOptions options, QWidget *parent)
    : CellGrid(7, int(std::max(32., options.weekdaySize * 2.5))), options(std::move(options)) {
    setParent(parent);
}

QSize MonthGrid::sizeHint() const {
    return {7 * options.cellWidth, headerHeight + (options.fixedHeight ? 6 : rows()) * rowHeight()};
}

int MonthGrid::rowHeight() const { return int(options.rowHeight * textScale()); }

void MonthGrid::paintEvent(QPaintEvent *event) {
    QPainter painter(this);
    const double side = width() / 7.0;
    for (int i = 0; i < 7; ++i)
        paintText(painter, {side * i, 0, side, double(headerHeight)},
                  options.weekdays.value((options.weekStart - 1 + i) % 7),
                  {.size = options.weekdaySize, .weight = 600, .color = AppTheme::current().hint});
    painter.end();
    CellGrid::paintEvent(event);
}

void MonthGrid::paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) {
    const QDate date = QDate::fromJulianDay(cell);
    options.paintDay(painter, {.date = date,
                               .cell = box,
                               .chosen = options.isChosen(date),
                               .disabled = !isAllowed(cell),
                               .today = date == today,
                               .hovered = isHovered});
}

void paintCalendarDay(QPainter &painter, const CalendarDay &day) {
    const AppTheme &theme = AppTheme::current();
    const double side = std::min(day.cell.width(), day.cell.height()) - 4;
    const QRectF disc(day.cell.center() - QPointF(side, side) / 2, QSizeF(side, side));
    paintBox(painter, disc,
             {.fill = day.chosen    ? theme.primary
                      : day.hovered ? withOpacity(theme.primary, 0.1)
                                    : QColor(Qt::transparent),
              .border = day.today ? theme.primary : QColor(Qt::transparent),
              .radius = side / 2,
              .borderWidth = 1.5});
    const QColor color = day.chosen     ? QColor(Qt::black)
                         : day.disabled ? AppColors::disabledText()
                         : day.today    ? theme.selectedTab
                                        : theme.text;
    paintText(painter, day.cell, QString::number(day.date.day()),
              {.size = 13, .weight = day.chosen || day.today ? 700 : 500, .color = color});
}
