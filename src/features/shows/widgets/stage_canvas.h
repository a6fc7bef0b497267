#pragma once
// The stage from above. Its pieces are dragged, or chosen with the Tab key and moved, turned and removed by keyboard.
#include "features/shows/domain/stage_plot.h"
#include "features/shows/widgets/change_show.h"
#include "features/tours/presentation/typing_store.h"

#include <QWidget>

enum class AppIcon : char16_t;
AppIcon iconOf(EquipmentType type);

class StageCanvas : public QWidget {
public:
    StageCanvas(Scope &scope, const ShowPlace &show);
    ~StageCanvas() override;
    void tell(const QList<Shared<StagePlotItem>> &pieces, bool isReadOnly);
    void choose(const QString &id); // none: empty
    const QString &chosen() const { return chosenId; }
    void turn(double degrees); // the chosen piece

    std::function<void()> chosenChanged, nameWanted, removalWanted;

    QSizeF pieceSize() const; // as a fraction of the stage
    QSize sizeHint() const override { return {560, heightForWidth(560)}; }
    QSize minimumSizeHint() const override { return {240, heightForWidth(240)}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    void paintEvent(QPaintEvent *event) override;
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseDoubleClickEvent(QMouseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    QRectF stage() const;
    QRectF boxOf(const StagePlotItem &piece) const;
    QString pieceAt(QPointF position) const;
    int placeOf(const QString &id) const;
    void paintPiece(QPainter &painter, const StagePlotItem &piece) const;
    void alter(const PieceEdit &edit); // the chosen piece; stored after a pause
    void moveTo(QPointF place);
    void store();

    TypingStore typing;
    const ShowPlace showPlace;
    QList<Shared<StagePlotItem>> pieces;
    QString chosenId, unstoredId;
    bool isReadOnly = true;
    std::optional<QPointF> grabbedAt; // from the middle of the piece
};
