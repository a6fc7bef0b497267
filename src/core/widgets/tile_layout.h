#pragma once
// Equally wide tiles in as many columns as fit; they go on in the next row.
#include "core/widgets/flow_layout.h"

struct TileOptions {
    int minimumWidth = 165; // of a tile, for texts as designed; larger texts need wider tiles
    int maximumColumns = 0; // 0: as many as there are tiles
    int spacing = 12;
    int runSpacing = 12;         // between rows
    bool equalHeights = true;    // in a row
    QList<int> breakpoints = {}; // when given they decide: the widths from which there are two columns, three ...
};

int tileColumns(double width, double textScale, int tiles, const TileOptions &options);

class TileLayout : public FlowLayout {
public:
    explicit TileLayout(QWidget *parent = nullptr, TileOptions options = {});
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal; }
    QSize sizeHint() const override;

protected:
    int place(const QRect &box, bool move) const override;

private:
    const TileOptions options;
};
