#pragma once
// How the cells of the venue table look.
//     VenueCellPainter(painter, *viewport(), box, column, {.isReadOnly = true}).paint(*venue, cell);
#include "features/venues/domain/venue_cells.h"

#include <QPainter>

class QWidget;

struct VenueCellState {      // besides what it says
    bool isFestival = false; // of a festival during the tour
    bool isOddRow = false, isReadOnly = false;
    bool isRowHovered = false, isControlHovered = false;
    bool isReached = false; // by the keyboard
};

class VenueCellPainter {
public:
    VenueCellPainter(QPainter &painter, const QWidget &surface, const QRect &box, VenueColumn column,
                     const VenueCellState &state);
    void paint(const Venue &venue, const VenueCell &cell) const;

    static QRect buttonIn(const QRect &box, VenueColumn column, const QString &text);
    static bool isCut(const QRect &box, VenueColumn column, const QString &text);

private:
    void showGround() const;
    void showText(const Venue &venue, const QString &text) const;
    void showEstimate(const QString &text) const;
    void showTick(bool isTicked) const;
    void showButton(const QString &text) const;
    QColor ink(const QColor &color) const { return state.isFestival ? QColor(Qt::white) : color; }

    QPainter &painter;
    const QWidget &surface;
    const QRect box;
    const VenueColumn column;
    const VenueCellState state;
};
