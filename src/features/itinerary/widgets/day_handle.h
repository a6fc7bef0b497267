#pragma once
// The number of a day and a grip, by which it is dragged to another place.
#include "features/shared/widgets/drag_handle.h"

class DayHandle : public DragHandle {
public:
    explicit DayHandle(QWidget *parent = nullptr);
    void setDay(qint64 day);
    void aim(std::optional<qint64> other); // tells in whose place the day would come
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    qint64 day = 0;
};
