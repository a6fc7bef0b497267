#include "core/widgets/calendar_view.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/button.h"

#include <QBoxLayout>
#include <QLocale>
#include <QMouseEvent>

namespace {

QDate monthOf(QDate day) { return {day.year(), day.month(), 1}; }

} // namespace

// Cells in rows that the pointer and the arrow keys can reach. It knows them by a number that goes on from page to
// page.
class CellGrid : public QWidget {
public:
    CellGrid(int columns, int headerHeight) : columns(columns), headerHeight(headerHeight) {
        setMouseTracking(true);
        setFocusPolicy(Qt::StrongFocus);
        setCursor(Qt::PointingHandCursor);
        setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    }

    std::function<void(int cell)> activated;
    std::function<void(int cell)> reached; // by an arrow key, perhaps on another page

protected:
    virtual int firstCell() const = 0; // of the page; the cells before it in its row are empty
    virtual int cellCount() const = 0;
    virtual int emptyBefore() const { return 0; }
    virtual bool isAllowed(int cell) const = 0;
    virtual int cursor() const = 0; // where the arrow keys start
    virtual int rowHeight() const = 0;
    virtual void paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) = 0;
    virtual int pageStep(int pages) const = 0;

    QRectF boxOf(int cell) const {
        const int place = cell - firstCell() + emptyBefore(), row = place / columns;
        const double side = double(width()) / columns;
        return {side * (place % columns), double(headerHeight + rowHeight() * row), side, double(rowHeight())};
    }

    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        for (int cell = firstCell(); cell < firstCell() + cellCount(); ++cell) {
            paintCell(painter, cell, boxOf(cell), cell == hovered && isAllowed(cell));
            if (hasFocus() && cell == cursor() && window()->testAttribute(Qt::WA_KeyboardFocusChange))
                paintBox(painter, boxOf(cell).adjusted(1, 1, -1, -1),
                         {.border = AppTheme::current().selectedTab, .radius = Radius::medium, .borderWidth = 2});
        }
    }

    void mouseMoveEvent(QMouseEvent *event) override { hover(cellAt(event->position())); }
    void leaveEvent(QEvent *) override { hover(std::nullopt); }

    void mouseReleaseEvent(QMouseEvent *event) override {
        const auto cell = cellAt(event->position());
        if (event->button() == Qt::LeftButton && cell && isAllowed(*cell)) activated(*cell);
    }

    void keyPressEvent(QKeyEvent *event) override {
        const auto go = [&](int cell) { reached(cell); };
        switch (event->key()) {
        case Qt::Key_Left:
            return go(cursor() - 1);
        case Qt::Key_Right:
            return go(cursor() + 1);
        case Qt::Key_Up:
            return go(cursor() - columns);
        case Qt::Key_Down:
            return go(cursor() + columns);
        case Qt::Key_PageUp:
            return go(cursor() + pageStep(-1));
        case Qt::Key_PageDown:
            return go(cursor() + pageStep(1));
        case Qt::Key_Space:
        case Qt::Key_Return:
        case Qt::Key_Enter:
            if (isAllowed(cursor())) activated(cursor());
            return;
        default:
            QWidget::keyPressEvent(event);
        }
    }

private:
    std::optional<int> cellAt(QPointF position) const {
        for (int cell = firstCell(); cell < firstCell() + cellCount(); ++cell)
            if (boxOf(cell).contains(position)) return cell;
        return std::nullopt;
    }
    void hover(std::optional<int> cell) {
        setCursor(cell && isAllowed(*cell) ? Qt::PointingHandCursor : Qt::ArrowCursor);
        if (std::exchange(hovered, cell) != cell) update();
    }

protected:
    const int columns, headerHeight;

private:
    std::optional<int> hovered;
};

class MonthGrid : public CellGrid { // its cells are Julian days
public:
    explicit MonthGrid(const CalendarOptions &options) : CellGrid(7, 32), options(options) {}
    QSize sizeHint() const override {
        const int weeks = options.fixedHeight ? 6 : (emptyBefore() + cellCount() + 6) / 7;
        return {7 * 42, headerHeight + weeks * rowHeight()};
    }

    QDate month, focused;

protected:
    int firstCell() const override { return int(month.toJulianDay()); }
    int cellCount() const override { return month.daysInMonth(); }
    int emptyBefore() const override { return (month.dayOfWeek() - options.weekStart + 7) % 7; }
    int rowHeight() const override { return int(options.rowHeight * textScale()); }
    int cursor() const override { return int(focused.toJulianDay()); }
    int pageStep(int pages) const override { return int(focused.daysTo(focused.addMonths(pages))); }
    bool isAllowed(int cell) const override {
        const QDate day = QDate::fromJulianDay(cell);
        return options.firstDay <= day && day <= options.lastDay;
    }

    void paintEvent(QPaintEvent *event) override {
        QPainter painter(this);
        const double side = width() / 7.0;
        for (int i = 0; i < 7; ++i)
            paintText(painter, {side * i, 0, side, double(headerHeight)},
                      options.weekdays.value((options.weekStart - 1 + i) % 7),
                      {.size = 12, .weight = 600, .color = AppTheme::current().hint});
        painter.end();
        CellGrid::paintEvent(event);
    }

    void paintCell(QPainter &painter, int cell, const QRectF &box, bool isHovered) override {
        const QDate date = QDate::fromJulianDay(cell);
        const CalendarDay day{.date = date,
                              .cell = box,
                              .chosen = isSelected(options.mode, options.chosen, date),
                              .disabled = !isAllowed(cell),
                              .today = date == options.today,
                              .hovered = isHovered};
        (options.paintDay ? options.paintDay : paintCalendarDay)(painter, day);
    }

private:
    const CalendarOptions &options;
};

class YearGrid : public CellGrid {
public:
    static constexpr int page = 20;
    explicit YearGrid(const CalendarOptions &options) : CellGrid(4, 0), options(options) {}
    QSize sizeHint() const override { return {7 * 42, 5 * rowHeight()}; }
    int firstYear() const { return focused - focused % page; }

    int focused = 0;

protected:
    int firstCell() const override { return firstYear(); }
    int cellCount() const override { return page; }
    int rowHeight() const override { return int((32 + 6 * options.rowHeight) * textScale()) / 5; }
    int cursor() const override { return focused; }
    int pageStep(int pages) const override { return pages * page; }
    bool isAllowed(int year) const override {
        return options.firstDay.year() <= year && year <= options.lastDay.year();
    }

    void paintCell(QPainter &painter, int year, const QRectF &box, bool isHovered) override {
        const AppTheme &theme = AppTheme::current();
        const bool chosen = year == focused;
        const QRectF pill(box.center() - QPointF(32, 16), QSizeF(64, 32));
        paintBox(painter, pill,
                 {.fill = chosen      ? theme.primary
                          : isHovered ? withOpacity(theme.primary, 0.1)
                                      : QColor(Qt::transparent),
                  .radius = 16});
        paintText(painter, box, QString::number(year),
                  {.size = 13,
                   .weight = chosen ? 700 : 500,
                   .color = !isAllowed(year) ? AppColors::disabledText()
                            : chosen         ? theme.onPrimary
                                             : theme.text});
    }

private:
    const CalendarOptions &options;
};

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

CalendarView::CalendarView(CalendarOptions wanted, QWidget *parent) : QWidget(parent), options(std::move(wanted)) {
    const ButtonStyle arrow{.foreground = &AppTheme::hint};
    title = new Button({}, {.kind = ButtonKind::text,
                            .trailingIcon = options.showsYears ? std::optional(AppIcon::chevronDown) : std::nullopt,
                            .foreground = &AppTheme::text,
                            .padding = QSize(12, 6),
                            .weight = 700,
                            .alignment = Qt::AlignLeft});
    previous = new IconButton(AppIcon::chevronLeft, {}, arrow);
    next = new IconButton(AppIcon::chevronRight, {}, arrow);
    days = new MonthGrid(options);
    years = new YearGrid(options);
    setFocusProxy(days);

    auto *header = new QHBoxLayout;
    header->addWidget(title);
    header->addStretch();
    header->addWidget(previous);
    header->addWidget(next);
    auto *column = new QVBoxLayout(this);
    column->addLayout(header);
    column->addWidget(days);
    column->addWidget(years);

    connect(title, &Button::clicked, this, [this] {
        choosesYear = options.showsYears && !choosesYear;
        refresh();
    });
    connect(previous, &Button::clicked, this, [this] { turn(-1); });
    connect(next, &Button::clicked, this, [this] { turn(1); });
    days->activated = [this](int day) { pick(QDate::fromJulianDay(day)); };
    days->reached = [this](int day) {
        days->focused = std::clamp(QDate::fromJulianDay(day), options.firstDay, options.lastDay);
        showMonth(days->focused);
    };
    years->activated = [this](int year) {
        choosesYear = false;
        showMonth(QDate(year, shown.month(), 1));
        days->setFocus();
    };
    years->reached = [this](int year) {
        years->focused = std::clamp(year, options.firstDay.year(), options.lastDay.year());
        refresh();
    };
    const QDate start = options.chosen.isEmpty() ? options.today : options.chosen.first();
    days->focused = std::clamp(start, options.firstDay, options.lastDay);
    showMonth(days->focused);
}

void CalendarView::setChosen(const QList<QDate> &chosen) {
    options.chosen = chosen;
    update();
}

void CalendarView::showMonth(QDate day) {
    shown = monthOf(std::clamp(day, options.firstDay, options.lastDay));
    if (monthOf(days->focused) != shown) days->focused = std::clamp(shown, options.firstDay, options.lastDay);
    years->focused = shown.year();
    refresh();
}

void CalendarView::pick(QDate day) {
    days->focused = day;
    options.chosen = selectionAfterClick(options.mode, options.chosen, day);
    refresh();
    Q_EMIT chosenChanged(options.chosen);
}

void CalendarView::turn(int pages) {
    if (!choosesYear) return showMonth(shown.addMonths(pages));
    years->reached(years->focused + pages * YearGrid::page);
}

void CalendarView::refresh() {
    days->month = shown;
    days->setVisible(!choosesYear);
    years->setVisible(choosesYear);
    const int firstYear = years->firstYear();
    title->setText(choosesYear ? QString("%1 – %2").arg(firstYear).arg(firstYear + YearGrid::page - 1)
                               : QLocale::c().toString(shown, "MMMM yyyy"));
    const auto name = [](Button *button, const QString &toolTip) {
        button->setToolTip(toolTip);
        button->setAccessibleName(toolTip);
    };
    name(previous, choosesYear ? "Earlier years" : "Previous month");
    name(next, choosesYear ? "Later years" : "Next month");
    previous->setEnabled(choosesYear ? firstYear > options.firstDay.year() : shown > options.firstDay);
    next->setEnabled(choosesYear ? firstYear + YearGrid::page <= options.lastDay.year()
                                 : shown.addMonths(1) <= options.lastDay);
    days->setAccessibleName(QLocale::c().toString(days->focused, "dddd, MMMM d, yyyy") +
                            (isSelected(options.mode, options.chosen, days->focused) ? ", chosen" : ""));
    years->setAccessibleName(QString::number(years->focused));
    days->updateGeometry();
    days->update();
    years->update();
}

#include "moc_calendar_view.cpp"
