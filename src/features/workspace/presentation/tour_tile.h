#pragma once
// How a tour looks in the sidebar: a tile, or a square with its initials while the sidebar is collapsed.
#include "features/tours/domain/background_tour_state.h"

#include <QRectF>

class QPainter;

struct TourTile {
    const Tour &tour;
    Generation generation = Generation::None;
    bool isSelected = false;
    bool isHovered = false;
    bool isFocused = false; // by the keyboard
    bool hasMenu = false;   // that can be opened
    bool isMenuHovered = false;
};

int tileRowHeight(bool isCollapsed); // with the distance to the next
QRectF tileMenuBox(const QRectF &row);
void paintTile(QPainter &painter, const QRectF &row, const TourTile &tile);
void paintCollapsedTile(QPainter &painter, const QRectF &row, const TourTile &tile);
bool isNameCut(const QRectF &row, const TourTile &tile);
