#pragma once
// The pieces of equipment on the stage. The front of the stage, where the audience is, lies at the lower edge.
#include "features/shows/domain/prepared_show.h"
#include "features/tours/domain/show_sheets.h"

#include <QPointF>

QString nameOf(EquipmentType type); // "Guitar amp"

// Of the middle of a piece, as a fraction of the stage. The piece is `size` of it, and stays on it whole.
QPointF onStage(QPointF place, QSizeF size);
QPointF freePlace(const QList<Shared<StagePlotItem>> &pieces, QSizeF size); // for a new one

double withinTurn(double degrees); // 0 to 360

using PieceEdit = std::function<void(StagePlotItem &piece)>;
void changePiece(ShowSchedule &show, const QString &id, const PieceEdit &edit); // one that isn't there stays away
// An edit of the input list. Pieces stay with their channels when those get other numbers.
void changeChannels(ShowSchedule &show, const ShowEdit &edit);
void removePiece(ShowSchedule &show, const QString &id);
ShowEdit restoringPiece(const ShowSchedule &show, const QString &id); // once it was removed
