#pragma once
// One month at a time, in which the user picks a day, several days or a range, by pointer or keyboard. A click on the
// month's name shows the years.
#include "core/utils/date_selection.h"
#include "core/widgets/month_grid.h"

class Button;

struct CalendarOptions {
    CalendarSelection mode = CalendarSelection::day;
    QList<QDate> chosen;
    QDate firstDay = QDate(1900, 1, 1);
    QDate lastDay = QDate(2101, 1, 1);
    QDate today = QDate::currentDate();
    Qt::DayOfWeek weekStart = Qt::Monday;
    QStringList weekdays = {"Mo", "Tu", "We", "Th", "Fr", "Sa", "Su"}; // from Monday on
    double weekdaySize = 12, titleSize = 14;
    bool showsYears = true;
    bool fixedHeight = true; // six weeks, also in shorter months
    int rowHeight = 36;
    std::function<void(QPainter &, const CalendarDay &)> paintDay = &paintCalendarDay;
};

class CalendarView : public QWidget {
    Q_OBJECT
public:
    explicit CalendarView(CalendarOptions options = {}, QWidget *parent = nullptr);

    const QList<QDate> &chosen() const { return options.chosen; }
    QList<QDate> meant() const; // likewise, or the one day to which the arrow keys have led since
    void setChosen(const QList<QDate> &days);
    void setToday(QDate day);
    QDate month() const { return shown; } // its first day
    void showMonth(QDate day);

Q_SIGNALS:
    void chosenChanged(const QList<QDate> &days); // by the user

private:
    void pick(QDate day);
    void turn(int pages);
    void refresh();

    CalendarOptions options;
    QDate shown;
    bool choosesYear = false, isFramed = false;
    Button *title, *previous, *next;
    MonthGrid *days;
    class YearGrid *years;
};
