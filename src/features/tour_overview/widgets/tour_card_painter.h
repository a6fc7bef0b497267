#pragma once
// How a tour looks in the list of all tours.
#include "features/tours/domain/background_tour_state.h"

#include <QRectF>

class QPainter;

struct TourCardLook {
    const Tour &tour;
    QString dates;
    QStringList counts; // one below the other
    Generation generation = Generation::None;
    bool isCompleted = false;
    bool isSelected = false;
    bool isHovered = false;
    bool isFocused = false; // by the keyboard
};

inline constexpr int besideCards = 8; // for their shadows
int tourCardRowHeight();              // with the distance to the next
void paintTourCard(QPainter &painter, const QRectF &row, const TourCardLook &look);
bool isNameCut(const QRectF &row, const TourCardLook &look);
