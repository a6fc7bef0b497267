#include "features/shows/widgets/sheet_line.h"

#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/follow_font.h"
#include "core/widgets/tab_order.h"
#include "features/shared/widgets/drag_handle.h"

#include <QApplication>

namespace {

void giveWidth(QWidget *cell, const SheetColumn &column) {
    if (column.share == 0)
        followFont(cell, [cell, width = column.width] { cell->setFixedWidth(scaled(width)); });
    else
        cell->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // the shares alone decide
}

} // namespace

SheetLine::SheetLine(Scope &scope, const QString &tourId, const QList<SheetColumn> &columns, const SheetRow &row,
                     Hooks given)
    : columns(columns),
      hooks(std::move(given)),
      typing(scope, tourId, [this] { store(); }),
      deletion(new IconButton(AppIcon::trash, "Delete",
                              {.foreground = &AppTheme::hint, .iconSize = 18, .minimumHeight = ButtonHeight::row},
                              this)) {
    if (hooks.grab) {
        handle =
            new DragHandle("Drag this row to another place, or press Space and choose it with the arrow keys", this);
        handle->grabbed = [this](QPoint pointer) { hooks.grab(this, pointer); };
        handle->pickedUp = [this] { hooks.pickUp(this); };
    }
    for (int i = 0; i < columns.size(); ++i) {
        auto *cell = new SheetCell(columns[i], row.cells[i]);
        cell->setParent(this);
        cell->edited = [this] { typing.typed(); };
        cell->left = [this] { store(); };
        cell->entered = [this] { hooks.goOn(this); };
        cells << cell;
    }
    stored.cells = texts();
    setAccessibleRole(this, QAccessible::Grouping);
    setRow(row);
    connect(deletion, &Button::clicked, this, [this] { hooks.remove(this); });
    connect(qApp, &QApplication::focusChanged, this, [this](const QWidget *, const QWidget *now) {
        isOpen |= !form.isReadOnly && isAncestorOf(now) && now != handle && now != deletion;
        showHints();
    });
}

SheetLine::~SheetLine() {
    store();
    qApp->disconnect(this);
}

// ---- what is typed ----

QStringList SheetLine::texts() const {
    QStringList texts;
    for (const SheetCell *cell : cells) texts << cell->text();
    return texts;
}

void SheetLine::setRow(const SheetRow &row) {
    for (int i = 0; i < cells.size(); ++i)
        if (cells[i]->text() == stored.cells[i]) cells[i]->setText(row.cells[i]);
    stored = row;
    deletion->setAccessibleName("Delete " + name());
    setAccessibleName(name().isEmpty() ? "New row" : name());
    showHints();
}

QString SheetLine::name() const {
    for (const QString &cell : stored.cells)
        if (!cell.trimmed().isEmpty()) return cell;
    return {};
}

void SheetLine::store() {
    const QStringList before = stored.cells, after = texts();
    if (before == after) return;
    const auto write = hooks.write(stored, after);
    stored.cells = after;
    (void)keepUnlessStored(typing.put(write), before, after);
}

// What the disk refuses stays in the row, and is tried again on leaving.
Task<> SheetLine::keepUnlessStored(Task<bool> storing, QStringList before, QStringList after) {
    if (co_await storing) co_return;
    for (int i = 0; i < cells.size(); ++i)
        if (before[i] != after[i] && stored.cells[i] == after[i]) stored.cells[i] = before[i];
}

void SheetLine::forgetTyping() {
    typing.forget();
    stored.cells = texts();
}

// Whoever fills row after row doesn't come by the button that deletes. Backwards, Tab stops there.
bool SheetLine::focusNextPrevChild(bool next) {
    if (next && !form.isReadOnly && cells.last()->isAncestorOf(window()->focusWidget())) {
        store(); // else the row would be a new one yet
        if (hooks.goOn(this)) return true;
    }
    return QWidget::focusNextPrevChild(next);
}

// ---- its looks ----

void SheetLine::setForm(const Form &wanted) {
    form = wanted;
    for (SheetCell *cell : std::as_const(cells)) cell->setReadOnly(form.isReadOnly);
    for (QWidget *control : QWidgetList{handle, deletion}) {
        if (!control) continue;
        QSizePolicy policy = control->sizePolicy();
        policy.setRetainSizeWhenHidden(!form.isReadOnly);
        control->setSizePolicy(policy);
        control->setVisible(!form.isReadOnly && form.invitation.isEmpty());
    }
    showHints();
    update();
}

// A row that is only read says no more than it holds.
void SheetLine::showHints() {
    if (!isWide) return; // its cells have no places yet
    const bool isInUse = !form.isReadOnly && isAncestorOf(window()->focusWidget());
    for (int i = 0; i < cells.size(); ++i) {
        const bool invites = cells[i] == entry() && !isInUse && !form.invitation.isEmpty();
        cells[i]->setHint(invites ? form.invitation : isInUse ? columns[i].name : QString());
        const bool isSpared = isWide == false && columns[i].isBelow && !isOpen && cells[i]->text().isEmpty();
        cells[i]->setVisible(!isSpared);
    }
}

// Narrow columns fill themselves.
SheetCell *SheetLine::entry() const {
    const auto wide = std::ranges::find_if(columns, [](const SheetColumn &column) { return column.share > 0; });
    return cells[wide - columns.begin()];
}

void SheetLine::mark(Mark mark) {
    marked = mark;
    update();
}

void SheetLine::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const AppTheme &theme = AppTheme::current();
    if (!form.isLast) painter.fillRect(0, height() - 1, width(), 1, theme.divider);
    if (marked == Mark::None) return;
    paintBox(painter, rect(),
             {.fill = marked == Mark::Carried ? theme.inputFill : QColor(Qt::transparent),
              .border = marked == Mark::Target ? theme.primary : theme.hint,
              .radius = Radius::medium,
              .borderWidth = 2});
}

void SheetLine::resizeEvent(QResizeEvent *) {
    if (isWide != (width() >= scaled(widthForAll))) arrange();
}

void SheetLine::arrange() {
    isWide = width() >= scaled(widthForAll);
    delete layout();
    if (*isWide)
        arrangeInLine(this, columns, QList<QWidget *>(cells.begin(), cells.end()), handle, deletion);
    else
        arrangeNarrow();
    continueTabOrder(cells.first(), this);
    showHints();
}

void SheetLine::arrangeNarrow() {
    auto *row = rowIn(this);
    row->setContentsMargins(Space::xs, Space::xs, Space::xs, Space::xs + 1);
    auto *column = new QVBoxLayout;
    auto *first = new QHBoxLayout, *second = new QHBoxLayout;
    column->addLayout(first);
    column->addLayout(second);
    if (handle) row->addWidget(handle, 0, Qt::AlignTop);
    row->addLayout(column, 1);
    for (int i = 0; i < columns.size(); ++i) {
        giveWidth(cells[i], columns[i]);
        (columns[i].isBelow ? second : first)->addWidget(cells[i], columns[i].share, Qt::AlignTop);
    }
    row->addWidget(deletion, 0, Qt::AlignTop); // behind both lines, as the Tab key goes
}

void arrangeInLine(QWidget *row, const QList<SheetColumn> &columns, const QList<QWidget *> &cells, QWidget *handle,
                   QWidget *end) {
    auto *line = rowIn(row, Space::xs);
    line->setContentsMargins(Space::s, Space::xs, Space::s, Space::xs + 1);
    if (handle) line->addWidget(handle, 0, Qt::AlignTop);
    for (int i = 0; i < columns.size(); ++i) {
        giveWidth(cells[i], columns[i]);
        line->addWidget(cells[i], columns[i].share, Qt::AlignTop);
    }
    line->addWidget(end, 0, Qt::AlignTop);
}
