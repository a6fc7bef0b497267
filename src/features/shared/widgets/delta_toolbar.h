#pragma once
// The formats that the template editor offers, each with its keys.
#include "core/widgets/scroll_row.h"

#include <QKeySequence>

#include <functional>

class DeltaEdit;
class QAction;
class QMenu;
struct LineAttributes;
struct TextAttributes;
enum class AppIcon : char16_t;
enum class LineAlign;
enum class LineKind;

class DeltaToolbar : public ScrollRow {
public:
    explicit DeltaToolbar(DeltaEdit &edit, QWidget *parent = nullptr);

private:
    DeltaEdit &edit;
    struct Check {
        QAction *action;
        std::function<bool(const TextAttributes &, const LineAttributes &)> isOn;
    };
    QList<Check> checks;

    QAction *addTool(AppIcon icon, const QString &name, const QKeySequence &keys, std::function<void()> run);
    void addMark(AppIcon icon, const QString &name, const QKeySequence &keys, bool TextAttributes::*mark);
    void addKind(AppIcon icon, const QString &name, const QKeySequence &keys, LineKind kind);
    void addAlign(AppIcon icon, const QString &name, const QKeySequence &keys, LineAlign align);
    void addHistory();
    void addSizes();
    void addHeadings();
    void addLink();
    QMenu *addMenu(AppIcon icon, const QString &name);
    void clearFormats();
    void changeIndent(int step);
    void showState();
};
