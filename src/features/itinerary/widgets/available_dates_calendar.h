#pragma once
// The days of a tour on which a venue can take the show, to be marked one by one.
#include "core/widgets/calendar_view.h"
#include "features/tours/domain/tour.h"

class AvailableDatesCalendar : public QWidget {
    Q_OBJECT
public:
    explicit AvailableDatesCalendar(QWidget *parent = nullptr);
    void setTour(const Tour &tour); // whose days can be marked; without an end those of a year
    void setDates(const QList<QDate> &dates);
    void setToday(QDate date);
    void setReadOnly(bool on) { isReadOnly = on; }

Q_SIGNALS:
    void datesChanged(const QList<QDate> &before, const QList<QDate> &now); // by the user; all of them

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void build();
    QWidget *makeLegend() const;

    std::optional<QDate> firstDay, lastDay; // of the tour
    QDate today = QDate::currentDate();
    QList<QDate> dates;
    bool isReadOnly = false;
    std::optional<bool> isWide;
    CalendarView *calendar = nullptr;
};
