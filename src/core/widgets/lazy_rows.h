#pragma once
// A column of rows that are built when they come into sight, so that a list of hundreds stands at once. It is as high as
// all its rows and scrolls with its page. A row that was built stays, with its focus and what is typed in it, as long as
// its key is in the list.
//     auto *rows = new LazyRows([this](int place) { return makeRow(days[place]); }, [](int) { return 160; }, 12);
//     rows->setKeys({1, 2, 3});
// Each widget makes the whole window slower. So rows that hold nothing of the user's may go when they are far from sight:
//     rows->letGo([](const QWidget &row) { return !isAtWork(row); });
#include <QHash>
#include <QList>
#include <QWidget>

#include <functional>

class LazyRows : public QWidget {
    Q_OBJECT
public:
    LazyRows(std::function<QWidget *(int place)> make, std::function<int(int place)> usualHeight, int spacing,
             QWidget *parent = nullptr);

    void setKeys(const QList<qint64> &keys);
    void letGo(std::function<bool(const QWidget &row)> mayGo); // never the one with the focus
    int count() const { return int(rows.size()); }
    QWidget *row(int place) const { return rows[place].widget; } // none while it isn't built
    QWidget *built(int place);                                   // builds it
    QWidget *reveal(int place);                                  // and scrolls there
    QRect boxOf(int place) const;                                // also of one that isn't built
    int placeAt(int y) const;                                    // the nearest

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override { return {0, sizeHint().height()}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    struct Row {
        qint64 key;
        QWidget *widget = nullptr;
        int top = 0, height = 0;
        int heightBefore = 0; // when it has gone
    };
    void followAncestors();
    void buildVisible();
    void dropDistant();
    void discard(QWidget *row);
    void arrange();
    int heightOf(int place, int width) const;
    QRect visiblePart() const;

    const std::function<QWidget *(int place)> make;
    const std::function<int(int place)> usualHeight; // until it is built
    const int spacing;
    QWidget *const beginning; // of the rows on the Tab key's way, also while those of another column are built
    std::function<bool(const QWidget &row)> mayGo;
    QList<Row> rows;
    mutable QHash<const QWidget *, QHash<int, int>> heights; // of rows that are built, by their widths
    mutable QHash<int, int> totals;                          // of all rows
    int bottom = 0;                                          // of the last one
    bool isBuilding = false;
};
