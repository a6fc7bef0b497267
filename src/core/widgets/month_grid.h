#pragma once
// The days of one month in weeks. Every calendar of the application shows its months with it:
//     auto *march = new MonthGrid({.isAllowed = isShowDay, .paintDay = &paintShow});
//     march->month = QDate(2026, 3, 1);
//     march->activated = [this](int day) { open(QDate::fromJulianDay(day)); };
#include "core/widgets/cell_grid.h"

#include <QDate>

struct CalendarDay {
    QDate date;
    QRectF cell;
    bool chosen = false, disabled = false, today = false, hovered = false;
};
void paintCalendarDay(QPainter &painter, const CalendarDay &day); // the usual look

struct MonthOptions {
    Qt::DayOfWeek weekStart = Qt::Monday;
    QStringList weekdays = {"Mo", "Tu", "We", "Th", "Fr", "Sa", "Su"}; // from Monday on
    double weekdaySize = 12;
    bool fixedHeight = true;                                           // six weeks, also in shorter months
    int rowHeight = 36, cellWidth = 42;                                // where there is room
    std::function<bool(QDate)> isAllowed = [](QDate) { return true; }; // to be clicked
    std::function<bool(QDate)> isChosen = [](QDate) { return false; };
    std::function<void(QPainter &, const CalendarDay &)> paintDay = &paintCalendarDay;
};

QDate monthOf(QDate day); // its first day

class MonthGrid : public CellGrid { // its cells are Julian days
public:
    explicit MonthGrid(MonthOptions options, QWidget *parent = nullptr);
    QSize sizeHint() const override;

    QDate month, focused, today = QDate::currentDate();

protected:
    int firstCell() const override { return int(month.toJulianDay()); }
    int cellCount() const override { return month.daysInMonth(); }
    int emptyBefore() const override { return (month.dayOfWeek() - options.weekStart + 7) % 7; }
    int rowHeight() const override;
    int cursor() const override { return int(focused.toJulianDay()); }
    int pageStep(int pages) const override { return int(focused.daysTo(focused.addMonths(pages))); }
    bool isAllowed(int cell) const override { return options.isAllowed(QDate::fromJulianDay(cell)); }
    void paintEvent(QPaintEvent *event) override;
    void paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) override;

    const MonthOptions options;
};
