#include "features/shows/widgets/sheet_rows.h"

#include "core/values/ids.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/column.h"
#include "core/widgets/follow_font.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/text_label.h"
#include "features/tours/domain/show_schedule.h"

#include <QKeyEvent>

namespace {

constexpr int usualHeight = 42;

} // namespace

SheetRows::SheetRows(Scope &scope, ShowPlace where, SheetRowsSpec given)
    : Card({.radius = Radius::large}),
      scope(scope),
      showPlace(std::move(where)),
      spec(std::move(given)),
      absence(new TextLabel(spec.none, {.color = AppColors::subtleText, .alignment = Qt::AlignCenter})),
      head(makeHead()),
      rows(new LazyRows([this](int place) { return makeLine(place); }, [](int) { return scaled(usualHeight); }, 0)),
      drag(new RowDrag(this, {.keyAt = [this](QPoint pointer) { return keyAt(pointer); },
                              .mark = [this](auto carried, auto target) { mark(carried, target); },
                              .drop = [this](qint64 carried, qint64 target) { move(carried, target); }})) {
    auto *column = columnIn(this);
    column->setContentsMargins(Space::s, Space::s, Space::s, Space::s);
    if (spec.title.isEmpty()) {
        setAccessibleRole(this, QAccessible::Client); // the page says what it lists
    } else {
        auto *title = new TextLabel(spec.title, {.role = TextRole::titleMedium});
        title->setContentsMargins(Space::l, Space::s, Space::l, Space::s);
        column->addWidget(title);
    }
    absence->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addWidget(absence);
    column->addWidget(head);
    column->addWidget(rows);
}

// The names of the columns, where they stand side by side.
QWidget *SheetRows::makeHead() {
    auto *names = new QWidget;
    QList<QWidget *> cells;
    for (const SheetColumn &column : spec.columns) {
        cells << new TextLabel(column.name,
                               {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 1});
        cells.last()->setContentsMargins(Space::s, 0, Space::s, 0);
    }
    const auto place = [this](int width) {
        auto *empty = new QWidget;
        followFont(empty, [empty, width] { empty->setFixedWidth(scaled(width)); });
        placesInHead << empty;
        return empty;
    };
    arrangeInLine(names, spec.columns, cells, spec.isOrdered ? place(20) : nullptr, place(ButtonHeight::row));
    return names;
}

// ---- what is shown ----

void SheetRows::tell(const ShowSchedule &latest, bool readOnly) {
    isReadOnly = readOnly;
    for (QWidget *place : std::as_const(placesInHead)) place->setVisible(!isReadOnly);
    shown = latestRows(latest);
    arrange();
    if (const auto carried = drag->carried(); carried && placeOf(carried) < 0) drag->cancel();
}

void SheetRows::arrange() {
    QList<qint64> keys;
    for (const Row &row : std::as_const(shown)) keys << row.key;
    rows->setKeys(keys);
    for (int place = 0; place < shown.size(); ++place) {
        SheetLine *line = lineAt(place);
        if (!line) continue;
        line->setRow(shown[place].row);
        line->setForm(formOf(place));
    }
    absence->setVisible(shown.isEmpty());
}

SheetRows::Row SheetRows::emptyRow() {
    return {++lastKey, {.id = randomUuid(), .cells = QStringList(spec.columns.size())}};
}

// A row keeps its key, and with it its controls, also when its text has changed here. One that isn't stored yet stays.
QList<SheetRows::Row> SheetRows::latestRows(const ShowSchedule &schedule) {
    QList<Row> former = shown, latest;
    for (int place = 0; place < former.size(); ++place)
        if (const SheetLine *line = lineAt(place)) former[place].row = line->row();
    for (const SheetRow &row : spec.list.rows(schedule)) {
        const auto same = std::ranges::find_if(
            former, [&](const Row &each) { return each.key != 0 && spec.list.areSame(each.row, row); });
        latest << Row{same == former.end() ? ++lastKey : std::exchange(same->key, 0), row};
    }
    std::optional<Row> next;
    for (int place = 0; place < former.size(); ++place) {
        const Row &left = former[place];
        const SheetLine *line = lineAt(place);
        if (left.key != 0 && left.key == nextKey)
            next = left;
        else if (left.key != 0 && (left.isOnItsWay || (line && line->holdsTyping())))
            latest.insert(std::min<qsizetype>(place, latest.size()), left);
    }
    if (!next) next = emptyRow();
    nextKey = isReadOnly ? 0 : next->key;
    if (!isReadOnly) latest << *next;
    return latest;
}

SheetLine *SheetRows::makeLine(int place) {
    SheetLine::Hooks hooks{
        .write =
            [where = showPlace, &list = spec.list](const SheetRow &row, const QStringList &cells) {
                return changeOf(where, [&list, row, cells](ShowSchedule &show) { list.write(show, row, cells); });
            },
        .remove = [this](SheetLine *line) { (void)remove(line); },
        .goOn = [this](const SheetLine *line) { return goOn(line); }};
    if (spec.isOrdered) {
        const auto keyOf = [this](const SheetLine *line) { return shown[rows->placeAt(line->y())].key; };
        hooks.grab = [this, keyOf](SheetLine *line, QPoint pointer) {
            drag->grab(keyOf(line), line->grab(), line->mapToGlobal(QPoint()), pointer);
        };
        hooks.pickUp = [this, keyOf](const SheetLine *line) {
            drag->carried() ? drag->drop() : drag->pickUp(keyOf(line));
        };
    }
    auto *line = new SheetLine(scope, showPlace.tourId, spec.columns, shown[place].row, std::move(hooks));
    line->setForm(formOf(place));
    return line;
}

SheetLine::Form SheetRows::formOf(int place) const {
    return {.invitation = shown[place].key == nextKey ? spec.invitation : QString(),
            .isReadOnly = isReadOnly,
            .isLast = place == shown.size() - 1};
}

SheetLine *SheetRows::lineAt(int place) const { return static_cast<SheetLine *>(rows->row(place)); }

int SheetRows::placeOf(RowDrag::Key key) const {
    const auto found = std::ranges::find_if(shown, [key](const Row &row) { return row.key == key; });
    return found == shown.end() ? -1 : int(found - shown.begin());
}

void SheetRows::resizeEvent(QResizeEvent *event) {
    Card::resizeEvent(event);
    head->setVisible(spec.columns.size() > 1 && width() >= scaled(SheetLine::widthForAll) + 2 * Space::s);
}

// ---- what the user does ----

void SheetRows::beginRow() {
    const int next = placeOf(nextKey);
    if (next < 0) return;
    rows->reveal(next);
    lineAt(next)->beginTyping();
}

bool SheetRows::goOn(const SheetLine *line) {
    const int next = rows->placeAt(line->y()) + 1;
    if (next == shown.size()) {
        if (line->row().cells.join(QString()).isEmpty()) return false;
        shown.last() = {nextKey, line->row(), true};
        shown << emptyRow();
        nextKey = shown.last().key;
        arrange(); // whoever types on doesn't wait for the disk
    }
    rows->reveal(next);
    lineAt(next)->beginTyping();
    return true;
}

Task<> SheetRows::remove(SheetLine *line) {
    const auto before = latestShow(scope, showPlace);
    if (!before) co_return;
    const SheetRow known = line->row();
    shown[rows->placeAt(line->y())].isOnItsWay = false;
    line->forgetTyping();
    const SheetRow row = line->row();
    const QString name = line->name();
    const auto restore = [&list = spec.list, known, row,
                          bring = spec.list.restoring(*before, known)](ShowSchedule &show) {
        bring(show);
        list.write(show, known, row.cells); // with what was typed last
    };
    if (!co_await changeShow(scope, this, showPlace,
                             [&list = spec.list, known](ShowSchedule &show) { list.remove(show, known); }))
        co_return;
    offerUndo(scope, this, showPlace, spec.one + " deleted" + (name.isEmpty() ? QString() : ": " + name), restore);
}

// ---- their order ----

RowDrag::Key SheetRows::keyAt(QPoint pointer) const {
    const QPoint position = rows->mapFromGlobal(pointer);
    if (!rows->rect().contains(position) || shown.isEmpty()) return {};
    const qint64 key = shown[rows->placeAt(position.y())].key;
    return key == nextKey ? RowDrag::Key() : RowDrag::Key(key);
}

void SheetRows::mark(RowDrag::Key carried, RowDrag::Key target) {
    for (int place = 0; place < shown.size(); ++place) {
        const RowDrag::Key key = shown[place].key;
        if (SheetLine *line = lineAt(place))
            line->mark(key == carried  ? SheetLine::Mark::Carried
                       : key == target ? SheetLine::Mark::Target
                                       : SheetLine::Mark::None);
    }
}

void SheetRows::move(qint64 carried, qint64 target) {
    const int from = placeOf(carried), to = placeOf(target);
    if (from < 0 || to < 0) return;
    (void)changeShow(scope, this, showPlace,
                     [&list = spec.list, row = shown[from].row, other = shown[to].row](ShowSchedule &show) {
                         list.move(show, row, other);
                     });
}

void SheetRows::aimAt(int place) {
    place = std::clamp(place, 0, std::max(0, int(shown.size()) - 2));
    rows->reveal(place);
    drag->aim(shown[place].key);
}

void SheetRows::keyPressEvent(QKeyEvent *event) {
    if (!drag->carried()) return Card::keyPressEvent(event);
    const int place = placeOf(drag->target() ? drag->target() : drag->carried());
    switch (event->key()) {
    case Qt::Key_Up:
        return aimAt(place - 1);
    case Qt::Key_Down:
        return aimAt(place + 1);
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return drag->drop();
    default:
        return Card::keyPressEvent(event);
    }
}
