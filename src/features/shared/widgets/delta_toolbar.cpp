#include "features/shared/widgets/delta_toolbar.h"

#include "core/theme/icons.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/delta_edit.h"
#include "features/shared/widgets/edit_link_dialog.h"
#include "features/shared/widgets/editor_color_picker_dialog.h"

#include <QAction>
#include <QMenu>
#include <QToolButton>

DeltaToolbar::DeltaToolbar(DeltaEdit &edit, QWidget *parent) : ScrollRow(&AppTheme::card, parent), edit(edit) {
    addHistory();
    addDivider();
    addSizes();
    addMark(AppIcon::bold, "Bold", QKeySequence::Bold, &TextAttributes::bold);
    addMark(AppIcon::italic, "Italic", QKeySequence::Italic, &TextAttributes::italic);
    addMark(AppIcon::underline, "Underline", QKeySequence::Underline, &TextAttributes::underline);
    addTool(AppIcon::textColor, "Text color", {}, [this] { (void)showEditorColorPicker(this, &this->edit, false); });
    addTool(AppIcon::highlight, "Background color", {},
            [this] { (void)showEditorColorPicker(this, &this->edit, true); });
    addTool(AppIcon::clearFormat, "Clear formatting", QKeySequence("Ctrl+\\"), [this] { clearFormats(); });
    addDivider();
    addAlign(AppIcon::alignLeft, "Align left", QKeySequence("Ctrl+Shift+L"), LineAlign::Left);
    addAlign(AppIcon::alignCenter, "Align center", QKeySequence("Ctrl+Shift+E"), LineAlign::Center);
    addAlign(AppIcon::alignRight, "Align right", QKeySequence("Ctrl+Shift+R"), LineAlign::Right);
    addAlign(AppIcon::alignJustify, "Justify", QKeySequence("Ctrl+Shift+J"), LineAlign::Justify);
    addDivider();
    addHeadings();
    addDivider();
    addKind(AppIcon::numberedList, "Numbered list", QKeySequence("Ctrl+Shift+7"), LineKind::NumberedItem);
    addKind(AppIcon::bulletList, "Bullet list", QKeySequence("Ctrl+Shift+8"), LineKind::BulletItem);
    addKind(AppIcon::quote, "Quote", QKeySequence("Ctrl+Shift+9"), LineKind::Quote);
    addDivider();
    addTool(AppIcon::indent, "Increase indent", QKeySequence("Ctrl+]"), [this] { changeIndent(1); });
    addTool(AppIcon::outdent, "Decrease indent", QKeySequence("Ctrl+["), [this] { changeIndent(-1); });
    addDivider();
    addLink();

    connect(&edit, &QTextEdit::cursorPositionChanged, this, &DeltaToolbar::showState);
    connect(&edit, &QTextEdit::selectionChanged, this, &DeltaToolbar::showState);
    connect(&edit, &QTextEdit::currentCharFormatChanged, this, &DeltaToolbar::showState);
    connect(&edit, &QTextEdit::textChanged, this, &DeltaToolbar::showState);
    showState();
}

QAction *DeltaToolbar::addTool(AppIcon glyph, const QString &name, const QKeySequence &keys,
                               std::function<void()> run) {
    auto *action = new QAction(icon(glyph), name, &edit);
    setPlainToolTip(action, keys.isEmpty() ? name : name + " (" + keys.toString(QKeySequence::NativeText) + ')');
    action->setShortcut(keys);
    action->setShortcutContext(Qt::WidgetShortcut);
    edit.addAction(action);
    connect(action, &QAction::triggered, this, [this, run = std::move(run)] {
        run();
        showState();
    });
    auto *button = new QToolButton;
    button->setDefaultAction(action);
    button->setIconSize(QSize(scaled(20), scaled(20)));
    add(button);
    return action;
}

void DeltaToolbar::addMark(AppIcon glyph, const QString &name, const QKeySequence &keys, bool TextAttributes::*mark) {
    QAction *action = addTool(glyph, name, keys, [this, mark] {
        const bool on = !(edit.selectedText().*mark);
        edit.formatText([=](TextAttributes &text) { text.*mark = on; });
    });
    checks.append({action, [mark](const TextAttributes &text, const LineAttributes &) { return text.*mark; }});
}

void DeltaToolbar::addKind(AppIcon glyph, const QString &name, const QKeySequence &keys, LineKind kind) {
    QAction *action = addTool(glyph, name, keys, [this, kind] {
        const LineKind wanted = edit.selectedLine().kind == kind ? LineKind::Paragraph : kind;
        edit.formatLines([=](LineAttributes &line) { line.kind = wanted; });
    });
    checks.append({action, [kind](const TextAttributes &, const LineAttributes &line) { return line.kind == kind; }});
}

void DeltaToolbar::addAlign(AppIcon glyph, const QString &name, const QKeySequence &keys, LineAlign align) {
    QAction *action = addTool(glyph, name, keys,
                              [this, align] { edit.formatLines([=](LineAttributes &line) { line.align = align; }); });
    checks.append(
        {action, [align](const TextAttributes &, const LineAttributes &line) { return line.align == align; }});
}

// The editor itself knows the keys of these two.
void DeltaToolbar::addHistory() {
    QAction *undo = addTool(AppIcon::undo, "Undo", {}, [this] { edit.undo(); });
    QAction *redo = addTool(AppIcon::redo, "Redo", {}, [this] { edit.redo(); });
    setPlainToolTip(undo, "Undo (" + QKeySequence(QKeySequence::Undo).toString(QKeySequence::NativeText) + ')');
    setPlainToolTip(redo, "Redo (" + QKeySequence(QKeySequence::Redo).toString(QKeySequence::NativeText) + ')');
    undo->setEnabled(false);
    redo->setEnabled(false);
    connect(&edit, &QTextEdit::undoAvailable, undo, &QAction::setEnabled);
    connect(&edit, &QTextEdit::redoAvailable, redo, &QAction::setEnabled);
}

QMenu *DeltaToolbar::addMenu(AppIcon glyph, const QString &name) {
    auto *button = new QToolButton;
    button->setIcon(icon(glyph));
    button->setIconSize(QSize(scaled(20), scaled(20)));
    nameControl(button, name);
    button->setPopupMode(QToolButton::InstantPopup);
    auto *menu = new QMenu(button);
    button->setMenu(menu);
    add(button);
    return menu;
}

void DeltaToolbar::addSizes() {
    QMenu *menu = addMenu(AppIcon::fontSize, "Font size");
    const std::pair<const char *, TextSize> sizes[] = {
        {"Small", TextSize::Small}, {"Normal", TextSize::Normal}, {"Large", TextSize::Large}, {"Huge", TextSize::Huge}};
    for (const auto &[name, size] : sizes) {
        QAction *action = menu->addAction(
            name, this, [this, size = size] { edit.formatText([=](TextAttributes &text) { text.size = size; }); });
        checks.append(
            {action, [size = size](const TextAttributes &text, const LineAttributes &) { return text.size == size; }});
    }
}

void DeltaToolbar::addHeadings() {
    QMenu *menu = addMenu(AppIcon::heading, "Header style");
    for (int level = 0; level <= 3; ++level) {
        const QString name = level == 0 ? QString("Normal") : QStringLiteral("Heading %1").arg(level);
        QAction *action = menu->addAction(name, this, [this, level] {
            edit.formatLines([=](LineAttributes &line) {
                line.kind = level == 0 ? LineKind::Paragraph : LineKind::Heading;
                line.level = level;
            });
        });
        checks.append({action, [level](const TextAttributes &, const LineAttributes &line) {
                           return level == 0 ? line.kind == LineKind::Paragraph
                                             : line.kind == LineKind::Heading && line.level == level;
                       }});
    }
}

void DeltaToolbar::addLink() {
    QAction *action = addTool(AppIcon::link, "Link", QKeySequence("Ctrl+K"), [this] { (void)editLink(this, &edit); });
    checks.append({action, [](const TextAttributes &text, const LineAttributes &) { return !text.link.isEmpty(); }});
}

void DeltaToolbar::clearFormats() {
    edit.formatText([](TextAttributes &text) { text = {.picture = text.picture}; });
    edit.formatLines([](LineAttributes &line) { line = {}; });
}

void DeltaToolbar::changeIndent(int step) {
    edit.formatLines([=](LineAttributes &line) { line.indent = std::clamp(line.indent + step, 0, deepestIndent); });
}

void DeltaToolbar::showState() {
    const TextAttributes text = edit.selectedText();
    const LineAttributes line = edit.selectedLine();
    for (const Check &check : checks) {
        check.action->setCheckable(true);
        check.action->setChecked(check.isOn(text, line));
    }
}
