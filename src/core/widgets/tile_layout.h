#pragma once
// Equally wide tiles in as many columns as fit; they go on in the next row.
#include <QLayout>

struct TileOptions {
    int minimumWidth = 165; // of a tile, for texts as designed; larger texts need wider tiles
    int maximumColumns = 0; // 0: as many as there are tiles
    int spacing = 12;
    int runSpacing = 12;         // between rows
    bool equalHeights = true;    // in a row
    QList<int> breakpoints = {}; // when given they decide: the widths from which there are two columns, three ...
};

int tileColumns(double width, double textScale, int tiles, const TileOptions &options);

class TileLayout : public QLayout {
public:
    explicit TileLayout(QWidget *parent = nullptr, TileOptions options = {});
    ~TileLayout() override;

    void addItem(QLayoutItem *item) override;
    int count() const override { return int(items.size()); }
    QLayoutItem *itemAt(int index) const override { return items.value(index); }
    QLayoutItem *takeAt(int index) override;
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override { return place({0, 0, width, 0}, false); }
    QSize sizeHint() const override;
    QSize minimumSize() const override;
    void setGeometry(const QRect &box) override;

private:
    int place(const QRect &box, bool move) const; // answers the height that it takes
    QList<QLayoutItem *> shownItems() const;

    QList<QLayoutItem *> items;
    TileOptions options;
};
