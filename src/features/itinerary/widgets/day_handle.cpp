#include "features/itinerary/widgets/day_handle.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"

namespace {

constexpr QSize box(48, 48);

} // namespace

DayHandle::DayHandle(QWidget *parent)
    : DragHandle("Drag this day to another place, or press Space and choose it with the arrow keys", parent) {}

void DayHandle::setDay(qint64 number) {
    day = number;
    aim({});
    update();
}

void DayHandle::aim(std::optional<qint64> other) {
    const QString move = QString("Move day %1").arg(day);
    setAccessibleName(other ? move + QString(" to the place of day %1").arg(*other) : move);
}

QSize DayHandle::sizeHint() const { return {scaled(grip + Space::xs + box.width()), scaled(box.height())}; }

void DayHandle::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintGrip(painter);
    const AppTheme &theme = AppTheme::current();
    const double side = scaled(grip);
    const QRectF number(side + Space::xs, 0, width() - side - Space::xs, height());
    paintBox(painter, number,
             {.fill = AppColors::elevatedCardBackground(),
              .border = showsFocus() ? theme.selectedTab : AppColors::divider(),
              .radius = Radius::medium,
              .borderWidth = showsFocus() ? 2. : 1.});
    const double half = number.height() / 2;
    paintText(painter, {number.left(), number.top() + 6, number.width(), half - 8}, "DAY",
              {.size = 9, .weight = 700, .letterSpacing = 0.5, .color = theme.hint});
    paintText(painter, {number.left(), number.top() + half - 4, number.width(), half}, QString::number(day),
              {.size = 18, .weight = 700, .color = theme.text});
}
