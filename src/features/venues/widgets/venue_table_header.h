#pragma once
// The headers of the venues' table. A click sorts by a column; the Tab key stops here, too: the arrow keys reach the
// columns that can be sorted by, and Enter sorts.
#include "features/venues/domain/venue_filters.h"

#include <QHeaderView>

#include <functional>

class VenueTableHeader : public QHeaderView {
public:
    explicit VenueTableHeader(QWidget *parent);

    void setSort(std::optional<ColumnSort> sort);
    std::function<void(VenueColumn)> chosen;
    std::function<void(VenueColumn)> reached;

protected:
    void initStyleOptionForIndex(QStyleOptionHeader *option, int column) const override;
    void paintSection(QPainter *painter, const QRect &box, int column) const override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;

private:
    void reach(int column);
    void tell();

    std::optional<ColumnSort> sort;
    int current = int(VenueColumn::Name);
};
