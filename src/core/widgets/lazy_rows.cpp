#include "core/widgets/lazy_rows.h"

#include "core/widgets/scroll_view.h"
#include "core/widgets/settled_layouts.h"
#include "core/widgets/tab_order.h"

#include <QEvent>
#include <QScrollBar>

namespace {

constexpr int margin = 300; // beyond what is in sight, for the Tab key and for quick scrolling
constexpr int farAway = 3000;

constexpr int widthsAskedFor = 4; // pages are laid out with and without a scroll bar

int measured(const QWidget &row, int width) {
    return row.hasHeightForWidth() ? row.heightForWidth(width) : row.sizeHint().height();
}

} // namespace

LazyRows::LazyRows(std::function<QWidget *(int)> make, std::function<int(int)> usualHeight, int spacing,
                   QWidget *parent)
    : QWidget(parent),
      make(std::move(make)),
      usualHeight(std::move(usualHeight)),
      spacing(spacing),
      beginning(new QWidget(this)) {
    beginning->setFocusPolicy(Qt::ClickFocus); // no stop of the Tab key, but on its way
    beginning->hide();
    // What a page has too much, until it is laid out anew, lies below the rows: they stay where they are.
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Minimum);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
}

void LazyRows::setKeys(const QList<qint64> &keys) {
    QHash<qint64, Row> known;
    int focusedPlace = 0;
    for (int place = 0; place < rows.size(); ++place) {
        const Row &row = rows[place];
        if (row.widget || row.heightBefore > 0) known.insert(row.key, row);
        if (row.widget && row.widget->isAncestorOf(window()->focusWidget())) focusedPlace = place;
    }
    rows.clear();
    totals.clear();
    for (const qint64 key : keys) rows << (known.contains(key) ? known.take(key) : Row{.key = key});
    for (const Row &gone : std::as_const(known)) {
        if (!gone.widget) continue;
        if (gone.widget->isAncestorOf(window()->focusWidget()))
            passFocus(gone.widget, rows.isEmpty() ? nullptr : built(std::min(focusedPlace, count() - 1)));
        discard(gone.widget);
    }
    arrange();
    buildVisible();
}

void LazyRows::discard(QWidget *row) {
    heights.remove(row);
    row->hide();
    row->deleteLater();
}

void LazyRows::letGo(std::function<bool(const QWidget &row)> test) { mayGo = std::move(test); }

void LazyRows::dropDistant() {
    if (!mayGo) return;
    const QRect near = visiblePart().adjusted(0, -farAway, 0, farAway);
    const QWidget *focused = window()->focusWidget();
    for (Row &row : rows) {
        const bool isNear = row.top < near.bottom() && row.top + row.height > near.top();
        if (!row.widget || isNear || row.widget->isAncestorOf(focused) || !mayGo(*row.widget)) continue;
        row.heightBefore = row.height;
        discard(std::exchange(row.widget, nullptr));
    }
}

int LazyRows::heightOf(int place, int width) const {
    const QWidget *widget = rows[place].widget;
    if (!widget) return rows[place].heightBefore > 0 ? rows[place].heightBefore : usualHeight(place);
    if (!widget->layout()) return measured(*widget, width); // it doesn't say when it changes
    QHash<int, int> &known = heights[widget];
    const auto height = known.constFind(width);
    if (height != known.cend()) return *height;
    if (known.size() >= widthsAskedFor) known.clear();
    return *known.insert(width, measured(*widget, width));
}

int LazyRows::heightForWidth(int width) const {
    const auto known = totals.constFind(width);
    if (known != totals.cend()) return *known;
    int height = 0;
    for (int place = 0; place < rows.size(); ++place) height += heightOf(place, width) + spacing;
    if (totals.size() >= widthsAskedFor) totals.clear();
    return *totals.insert(width, std::max(0, height - spacing));
}

QSize LazyRows::sizeHint() const { return {400, heightForWidth(width())}; }

QRect LazyRows::boxOf(int place) const { return {0, rows[place].top, width(), rows[place].height}; }

int LazyRows::placeAt(int y) const {
    const auto below = std::ranges::upper_bound(rows, y, {}, &Row::top);
    return std::max(0, int(below - rows.begin()) - 1);
}

QWidget *LazyRows::built(int place) {
    if (rows[place].widget) return rows[place].widget;
    QWidget *widget = rows[place].widget = make(place);
    totals.clear();
    widget->setParent(this);
    widget->resize(width(), usualHeight(place)); // some arrange their parts by their width
    widget->installEventFilter(this);
    widget->show();
    QWidget *before = nullptr;
    for (int above = place - 1; above >= 0 && !before; --above) before = rows[above].widget;
    before = before ? lastTabStop(before) : beginning;
    if (widget->focusPolicy() & Qt::TabFocus) {
        QWidget::setTabOrder(before, widget);
        before = widget;
    }
    continueTabOrder(before, widget);
    return widget;
}

QWidget *LazyRows::reveal(int place) {
    QWidget *row = built(place);
    settleLayouts(); // else it isn't there yet, after something above has gone
    if (QScrollArea *area = scrollAreaAround(this)) {
        const QPoint middle = mapTo(area->widget(), boxOf(place).center());
        area->ensureVisible(middle.x(), middle.y(), 0, boxOf(place).height());
    }
    return row;
}

// What the user looks at stays where it is, when rows above it turn out to be higher than thought.
void LazyRows::arrange() {
    const QRect visible = visiblePart();
    const auto isSeen = [&visible](const Row &row) {
        return row.widget && row.height > 0 && row.top + row.height > visible.top();
    };
    const auto seen = std::ranges::find_if(rows, isSeen);
    const int topBefore = seen == rows.end() ? 0 : seen->top;

    int top = 0;
    for (int place = 0; place < rows.size(); ++place) {
        Row &row = rows[place];
        row.top = top;
        row.height = heightOf(place, width());
        if (row.widget) row.widget->setGeometry(boxOf(place));
        top += row.height + spacing;
    }
    if (std::exchange(bottom, top) != top) updateGeometry();

    const int moved = seen == rows.end() ? 0 : seen->top - topBefore;
    if (moved != 0 && visible.top() > 0)
        if (const QScrollArea *area = scrollAreaAround(this))
            area->verticalScrollBar()->setValue(area->verticalScrollBar()->value() + moved);
}

QRect LazyRows::visiblePart() const {
    QRect part = rect();
    QPoint offset;
    for (const QWidget *each = this; !each->isWindow() && each->parentWidget(); each = each->parentWidget()) {
        offset += each->pos();
        part = part.translated(each->pos()) & each->parentWidget()->rect();
    }
    return part.translated(-offset);
}

void LazyRows::buildVisible() {
    if (!isVisible() || rows.isEmpty() || isBuilding) return;
    isBuilding = true;
    for (bool isComplete = false; !isComplete;) { // rows that are lower than thought bring others into sight
        isComplete = true;
        const QRect seen = visiblePart(); // the Tab key's next row may lie below a very high one
        const QRect wanted = seen.adjusted(0, -std::max(margin, rows[placeAt(seen.top())].height), 0,
                                           std::max(margin, rows[placeAt(seen.bottom())].height));
        for (int place = placeAt(wanted.top()); place < rows.size() && rows[place].top < wanted.bottom(); ++place) {
            const bool isAbove = rows[place].top + rows[place].height < wanted.top(); // the list may end there
            if (rows[place].widget || isAbove) continue;
            built(place);
            isComplete = false;
        }
        if (!isComplete) arrange();
    }
    dropDistant();
    isBuilding = false;
}

void LazyRows::followAncestors() {
    for (QWidget *each = this; !each->isWindow() && each->parentWidget(); each = each->parentWidget())
        each->parentWidget()->installEventFilter(this);
}

bool LazyRows::event(QEvent *event) {
    if (event->type() == QEvent::LayoutRequest) {
        totals.clear();
        arrange();
        buildVisible();
    }
    if (event->type() == QEvent::ParentChange) followAncestors();
    if (event->type() == QEvent::Move) buildVisible(); // it may be what scrolls
    return QWidget::event(event);
}

bool LazyRows::eventFilter(QObject *object, QEvent *event) {
    if (object->parent() != this) {
        if (event->type() == QEvent::Move || event->type() == QEvent::Resize) buildVisible();
    } else if (event->type() == QEvent::LayoutRequest) {
        heights.remove(static_cast<QWidget *>(object));
        totals.clear();
        QCoreApplication::postEvent(this, new QEvent(QEvent::LayoutRequest)); // Qt's may have come before this one
    }
    return QWidget::eventFilter(object, event);
}

void LazyRows::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    followAncestors();
    buildVisible();
}

void LazyRows::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    if (event->oldSize().width() != width()) {
        for (Row &row : rows) row.heightBefore = 0;
        updateGeometry(); // its least height has changed, too
        arrange();
    }
    buildVisible();
}

#include "moc_lazy_rows.cpp"
