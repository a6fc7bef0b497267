#include "features/itinerary/widgets/available_dates_calendar.h"

#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/itinerary/widgets/day_colors.h"

#include <QBoxLayout>
#include <QPainterPath>

namespace {

constexpr int wideCalendar = 600, widestCell = 60;

std::optional<QDate> dayOf(const std::optional<DateTime> &moment) {
    return moment ? std::optional(moment->date()) : std::nullopt;
}

QColor onTheme(double light, double dark) {
    return AppTheme::current().isDark() ? withOpacity(Qt::white, dark) : withOpacity(Qt::black, light);
}

// One stroke from corner to corner: the day is outside the tour.
void paintHatch(QPainter &painter, const QRectF &box, double radius, const QColor &color, double width) {
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    QPainterPath corners;
    corners.addRoundedRect(box, radius, radius);
    painter.setClipPath(corners, Qt::IntersectClip);
    painter.setPen(QPen(color, width, Qt::SolidLine, Qt::RoundCap));
    painter.drawLine(box.topLeft(), box.bottomRight());
    painter.restore();
}

struct DayPainter {
    bool isWide = false;
    std::function<bool(QDate)> isInTour;

    void operator()(QPainter &painter, const CalendarDay &day) const {
        const AppTheme &theme = AppTheme::current();
        const double margin = isWide ? 4 : 3, radius = Radius::control;
        const QRectF box = day.cell.adjusted(margin, margin, -margin, -margin);
        const bool isInside = isInTour(day.date);
        paintBox(painter, box,
                 {.fill = day.chosen     ? StateColor::sure
                          : day.disabled ? onTheme(0.04, 0.05)
                                         : withOpacity(StateColor::missing, day.hovered ? 0.2 : 0.09),
                  .border = onTheme(0.1, 0.1),
                  .radius = radius,
                  .borderWidth = 0.5});
        if (!isInside) paintHatch(painter, box, radius, withOpacity(theme.onSurface, 0.25), 2);
        const QColor color = day.chosen     ? QColor(Qt::black)
                             : !isInside    ? withOpacity(theme.onSurface, 0.25)
                             : day.disabled ? withOpacity(theme.hint, 0.35)
                                            : withOpacity(theme.onSurface, 0.85);
        paintText(painter, box, QString::number(day.date.day()),
                  {.size = isWide ? 17. : 13., .weight = day.chosen || day.today ? 700 : 500, .color = color});
    }
};

class Swatch : public QWidget {
public:
    explicit Swatch(int size, std::optional<QColor> dot) : dot(dot) { setFixedSize(scaled(size), scaled(size)); }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const QColor ink = AppTheme::current().onSurface;
        if (dot) return paintBox(painter, rect(), {.fill = *dot, .radius = width() / 2.});
        paintBox(painter, rect(),
                 {.fill = onTheme(0.04, 0.05), .border = withOpacity(ink, 0.15), .radius = 2, .borderWidth = 0.5});
        paintHatch(painter, rect(), 2, withOpacity(ink, 0.35), 1.5);
    }

private:
    const std::optional<QColor> dot;
};

} // namespace

AvailableDatesCalendar::AvailableDatesCalendar(QWidget *parent) : QWidget(parent) {
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(Space::s, Space::s, Space::s, Space::m);
    build();
}

void AvailableDatesCalendar::setTour(const Tour &tour) {
    const auto first = dayOf(tour.startDate), last = dayOf(tour.endDate);
    if (first == firstDay && last == lastDay) return;
    firstDay = first;
    lastDay = last;
    build();
}

void AvailableDatesCalendar::setToday(QDate date) {
    today = date;
    calendar->setToday(today);
}

void AvailableDatesCalendar::setDates(const QList<QDate> &now) {
    const bool isFirst = dates.isEmpty() && !now.isEmpty();
    dates = now;
    calendar->setChosen(dates);
    if (isFirst) calendar->showMonth(dates.first());
}

void AvailableDatesCalendar::build() {
    isWide = window()->width() > wideCalendar;
    const QDate shown = calendar ? calendar->month() : dates.value(0, today);
    while (QLayoutItem *item = layout()->takeAt(0)) {
        delete item->widget();
        delete item;
    }
    const auto isInTour = [first = firstDay, last = lastDay](QDate day) {
        return first && last && *first <= day && day <= *last;
    };
    calendar = new CalendarView({.mode = CalendarSelection::days,
                                 .chosen = dates,
                                 .firstDay = firstDay.value_or(today),
                                 .lastDay = lastDay.value_or(today.addDays(365)),
                                 .today = today,
                                 .weekdays = {"Mon", "Tue", "Wed", "Thu", "Fri", "Sat", "Sun"},
                                 .weekdaySize = *isWide ? 15. : 12.,
                                 .titleSize = *isWide ? 20. : 14.,
                                 .showsYears = false,
                                 .fixedHeight = false,
                                 .rowHeight = *isWide ? 56 : 42,
                                 .paintDay = DayPainter{*isWide, isInTour}});
    calendar->setMaximumWidth(*isWide ? 7 * widestCell + 2 * Space::xl : QWIDGETSIZE_MAX);
    calendar->showMonth(shown);
    connect(calendar, &CalendarView::chosenChanged, this, [this](const QList<QDate> &chosen) {
        if (isReadOnly) return calendar->setChosen(dates);
        const QList<QDate> before = std::exchange(dates, chosen);
        Q_EMIT datesChanged(before, chosen);
    });
    auto *row = new QWidget;
    auto *middle = new QHBoxLayout(row);
    middle->addStretch();
    middle->addWidget(calendar, 1000);
    middle->addStretch();
    layout()->addWidget(row);
    layout()->addItem(new QSpacerItem(0, Space::s));
    layout()->addWidget(makeLegend());
}

QWidget *AvailableDatesCalendar::makeLegend() const {
    auto *legend = new QWidget;
    auto *row = new WrapLayout(legend, {*isWide ? 20 : 14, 6}, Qt::AlignHCenter);
    const std::pair<const char *, std::optional<QColor>> entries[] = {
        {"Available", StateColor::sure}, {"Unavailable", withOpacity(StateColor::missing, 0.6)}, {"Non-Tour", {}}};
    for (const auto &[text, dot] : entries) {
        auto *entry = new QWidget;
        auto *parts = new QHBoxLayout(entry);
        parts->setSpacing(Space::xs + 2);
        parts->addWidget(new Swatch(*isWide ? 10 : 8, dot));
        parts->addWidget(new TextLabel(text, {.color = &AppTheme::hint, .weight = 500, .size = *isWide ? 12 : 10}));
        row->addWidget(entry);
    }
    return legend;
}

void AvailableDatesCalendar::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    if (isWide != (window()->width() > wideCalendar)) build();
}

void AvailableDatesCalendar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintBox(painter, rect(), {.fill = withOpacity(AppTheme::current().surface, 0.24), .radius = Radius::large});
}

#include "moc_available_dates_calendar.cpp"
