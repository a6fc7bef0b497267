#pragma once
// One month of the itinerary, with the days of the tour on their dates. The calendar around it turns the months.
#include "core/widgets/month_grid.h"
#include "features/itinerary/domain/calendar_entries.h"

class ItineraryMonth : public MonthGrid {
public:
    explicit ItineraryMonth(QWidget *parent = nullptr);

    void setEntries(const CalendarEntries &entries);
    void mark(std::optional<qint64> carried, std::optional<qint64> target);
    const CalendarEntry *entryOn(QDate date) const; // the first, to which a click leads
    const CalendarEntry *entryAt(QPointF position) const;
    using MonthGrid::cellAt;
    QString textOf(qint64 day) const;
    QPixmap pictureOf(const CalendarEntry &entry) const; // to be carried

    std::function<void(qint64 day)> opened, messagesOpened, pickedUp;
    std::function<void(const CalendarEntry &entry, QPoint pointer)> grabbed;

protected:
    int rowHeight() const override;
    bool isAllowed(int cell) const override;
    void paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) override;
    bool event(QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    bool isCompact() const;
    void paintNumber(QPainter &painter, const QRectF &box, QDate date, const QColor &accent) const;
    void paintStates(QPainter &painter, const QRectF &box, const CalendarEntry &entry) const;
    void paintChips(QPainter &painter, const QRectF &box, const QList<CalendarEntry> &entries) const;
    void paintDots(QPainter &painter, const QRectF &box, const QList<CalendarEntry> &entries) const;

    CalendarEntries entries;
    std::optional<qint64> carried, target;
    std::optional<QPointF> pressedAt;
};
