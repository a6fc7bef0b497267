#pragma once
// One row of a sheet, to be read and typed in. What is typed is stored after a pause, on leaving and when the row goes.
#include "features/shows/domain/sheet_list.h"
#include "features/shows/widgets/sheet_cell.h"
#include "features/tours/presentation/typing_store.h"

class DragHandle;
class IconButton;

// Handle, cells and the button at the end side by side, or above them what they are called.
void arrangeInLine(QWidget *row, const QList<SheetColumn> &columns, const QList<QWidget *> &cells, QWidget *handle,
                   QWidget *end);

class SheetLine : public QWidget {
public:
    struct Hooks {
        std::function<TourNotifier::Change(const SheetRow &row, const QStringList &cells)> write;
        std::function<void(SheetLine *line)> remove;
        std::function<bool(SheetLine *line)> goOn;                      // to the next row; no where there is none
        std::function<void(SheetLine *line, QPoint pointer)> grab = {}; // none where the order doesn't matter
        std::function<void(SheetLine *line)> pickUp = {};               // by keyboard
    };
    SheetLine(Scope &scope, const QString &tourId, const QList<SheetColumn> &columns, const SheetRow &row, Hooks hooks);
    ~SheetLine() override;

    void setRow(const SheetRow &row); // leaves alone what is being typed
    struct Form {
        QString invitation = {}; // of the row that is still to be written
        bool isReadOnly = false, isLast = false;
    };
    void setForm(const Form &form);
    QString name() const;                          // the first of its cells that says something
    const SheetRow &row() const { return stored; } // with what is on its way to the disk
    bool holdsTyping() const { return texts() != stored.cells; }
    void beginTyping() { entry()->beginTyping(); }
    void forgetTyping(); // before the row is deleted

    enum class Mark { None, Carried, Target };
    void mark(Mark mark);

    static constexpr int widthForAll = 640; // cells side by side

protected:
    bool focusNextPrevChild(bool next) override;
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    QStringList texts() const;
    SheetCell *entry() const; // where a new row begins
    void store();
    Task<> keepUnlessStored(Task<bool> storing, QStringList before, QStringList after);
    void arrange();
    void arrangeNarrow();
    void showHints();

    const QList<SheetColumn> columns;
    const Hooks hooks;
    TypingStore typing;
    SheetRow stored;
    QList<SheetCell *> cells;
    DragHandle *handle = nullptr;
    IconButton *const deletion;
    Form form;
    std::optional<bool> isWide;
    bool isOpen = false; // the user has been in it: cells without text are there, too
    Mark marked = Mark::None;
};
