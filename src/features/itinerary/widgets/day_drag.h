#pragma once
// Carries a day of an itinerary to another one, with which it changes places: by pointer, with a picture of it under the
// pointer and the page scrolling at its edges, or by keyboard. Escape takes it back.
//
//     drag = new DayDrag(this, {.dayAt = ..., .mark = ..., .drop = ...});
//     drag->grab(day, card->grab(), card->mapToGlobal(QPoint()), pointer);   // or drag->pickUp(day), drag->aim(other)
#include <QObject>
#include <QPixmap>
#include <QPointer>
#include <QTimer>

#include <functional>
#include <optional>

class QWidget;

class DayDrag : public QObject {
public:
    using Day = std::optional<qint64>;
    struct Hooks {
        std::function<Day(QPoint global)> dayAt;
        std::function<void(Day carried, Day target)> mark; // shows both; none of either when it is over
        std::function<void(qint64 day, qint64 target)> drop;
    };
    DayDrag(QWidget *view, Hooks hooks);
    ~DayDrag() override;

    void grab(qint64 day, const QPixmap &picture, QPoint pictureAt, QPoint pointer); // positions on the screen
    void pickUp(qint64 day);
    void aim(Day target);
    void drop();
    void cancel();

    Day carried() const { return day; }
    Day target() const { return over; }

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void begin(qint64 day);
    void end();
    void follow(QPoint pointer);
    void scrollAtEdge();

    QWidget *const view;
    const Hooks hooks;
    Day day, over;
    QPointer<QWidget> picture;
    QPoint grabbedAt, pointer;
    QTimer scrolling;
};
