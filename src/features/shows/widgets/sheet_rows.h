#pragma once
// The rows of one of a show's lists. The last one is still to be written: what is typed there becomes a new row.
//     auto *guests = new SheetRows(scope, place,
//                                  {.list = ShowLists::guests, .columns = {...}, .one = "Guest", ...});
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/shared/widgets/row_drag.h"
#include "features/shows/widgets/change_show.h"
#include "features/shows/widgets/sheet_line.h"

class LazyRows;
class TextLabel;

struct SheetRowsSpec {
    const SheetList &list;
    QList<SheetColumn> columns;
    QString one;            // "Guest"
    QString invitation;     // "Add a guest"
    QString none;           // "No guests yet."
    QString title = {};     // where there are several lists
    bool isOrdered = false; // by the user
};

class SheetRows : public Card {
public:
    SheetRows(Scope &scope, ShowPlace show, SheetRowsSpec spec);
    void tell(const ShowSchedule &show, bool isReadOnly);
    void beginRow(); // the one that is still to be written gets the focus

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    struct Row {
        qint64 key;
        SheetRow row;
        bool isOnItsWay = false; // to the disk, for the first time
    };
    Row emptyRow();
    void arrange();
    QWidget *makeHead();
    SheetLine *makeLine(int place);
    SheetLine::Form formOf(int place) const;
    SheetLine *lineAt(int place) const; // none while it isn't built
    int placeOf(RowDrag::Key key) const;
    QList<Row> latestRows(const ShowSchedule &show);
    bool goOn(const SheetLine *line);
    Task<> remove(SheetLine *line);

    RowDrag::Key keyAt(QPoint pointer) const;
    void mark(RowDrag::Key carried, RowDrag::Key target);
    void move(qint64 carried, qint64 target);
    void aimAt(int place);

    Scope &scope;
    const ShowPlace showPlace;
    const SheetRowsSpec spec;
    QList<Row> shown;
    qint64 lastKey = 0, nextKey = 0; // of the row that is still to be written; 0: the user may only read
    bool isReadOnly = true;
    TextLabel *const absence;
    QList<QWidget *> placesInHead; // above what drags and deletes a row
    QWidget *const head;
    LazyRows *const rows;
    RowDrag *const drag;
};
