#include "features/shows/widgets/stage_canvas.h"

#include "core/theme/app_colors.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/accessible_role.h"

#include <QKeyEvent>
#include <QMouseEvent>

namespace {

constexpr double tile = 40, caption = 18, badge = 18, audience = 26;
constexpr QSizeF room(84, tile + caption + 4); // of a piece with its caption
constexpr double step = 0.02, bigStep = 0.1, turnOfKey = 15;

} // namespace

AppIcon iconOf(EquipmentType type) {
    return std::array{AppIcon::drums,  AppIcon::equipment,  AppIcon::equipmentLarge,
                      AppIcon::artist, AppIcon::microphone, AppIcon::piano,
                      AppIcon::volume, AppIcon::cable,      AppIcon::stagePiece}[size_t(type)];
}

StageCanvas::StageCanvas(Scope &scope, const ShowPlace &place)
    : typing(scope, place.tourId, [this] { store(); }), showPlace(place) {
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    setAccessibleRole(this, QAccessible::Button); // its name is that of the chosen piece
    setAccessibleName("Stage");
}

StageCanvas::~StageCanvas() { store(); }

int StageCanvas::heightForWidth(int width) const { return std::max(scaled(320), int(width * 0.62)); }

// ---- what is shown ----

void StageCanvas::tell(const QList<Shared<StagePlotItem>> &latest, bool readOnly) {
    const int held = unstoredId.isEmpty() ? -1 : placeOf(unstoredId);
    const auto unstored = held < 0 ? nullptr : pieces[held];
    pieces = latest;
    if (const int place = unstored ? placeOf(unstoredId) : -1; place >= 0) pieces[place] = unstored;
    isReadOnly = readOnly;
    setFocusPolicy(isReadOnly ? Qt::NoFocus : Qt::StrongFocus);
    if (placeOf(chosenId) < 0 || isReadOnly) choose({});
    update();
}

void StageCanvas::choose(const QString &id) {
    if (id == chosenId) return;
    store();
    chosenId = id;
    const int place = placeOf(id);
    setAccessibleName(place < 0 ? "Stage" : "Stage: " + pieces[place]->label.value_or(nameOf(pieces[place]->type)));
    update();
    chosenChanged();
}

int StageCanvas::placeOf(const QString &id) const {
    const auto found = std::ranges::find_if(pieces, [&id](const auto &piece) { return piece->id == id; });
    return found == pieces.end() ? -1 : int(found - pieces.begin());
}

QRectF StageCanvas::stage() const { return QRectF(rect()).adjusted(0, 0, 0, -scaled(audience)); }

QSizeF StageCanvas::pieceSize() const {
    return {scaled(room.width()) / stage().width(), scaled(room.height()) / stage().height()};
}

QRectF StageCanvas::boxOf(const StagePlotItem &piece) const {
    const QPointF place = onStage({piece.x, piece.y}, pieceSize()); // other programs may have put it beside the stage
    QRectF box(0, 0, scaled(room.width()), scaled(room.height()));
    box.moveCenter({place.x() * stage().width(), place.y() * stage().height()});
    return box;
}

QString StageCanvas::pieceAt(QPointF position) const {
    for (auto piece = pieces.rbegin(); piece != pieces.rend(); ++piece) // the last lies on top
        if (boxOf(**piece).contains(position)) return (*piece)->id;
    return {};
}

void StageCanvas::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    const AppTheme &theme = AppTheme::current();
    paintBox(painter, stage(), {.fill = theme.inputFill, .border = theme.divider, .radius = Radius::medium});
    painter.setPen(QPen(theme.divider, 1, Qt::DashLine));
    painter.drawLine(QPointF(stage().center().x(), 8), QPointF(stage().center().x(), stage().bottom() - 8));
    const QRectF below(0, stage().bottom(), width(), height() - stage().bottom());
    paintText(painter, below, "Audience", {.size = 12, .weight = 600, .letterSpacing = 1, .color = theme.hint});
    if (pieces.isEmpty()) paintText(painter, stage(), "The stage is empty.", {.size = 14, .color = theme.hint});
    for (const auto &piece : pieces)
        if (piece->id != chosenId) paintPiece(painter, *piece);
    if (const int place = placeOf(chosenId); place >= 0) paintPiece(painter, *pieces[place]);
}

void StageCanvas::paintPiece(QPainter &painter, const StagePlotItem &piece) const {
    const AppTheme &theme = AppTheme::current();
    const bool isChosen = piece.id == chosenId;
    const QRectF box = boxOf(piece);
    const double side = scaled(tile);
    const QPointF middle(box.center().x(), box.top() + 2 + side / 2);
    painter.save();
    painter.translate(middle);
    painter.rotate(piece.rotation);
    const QRectF square(-side / 2, -side / 2, side, side);
    paintBox(painter, square,
             {.fill = theme.card,
              .border = isChosen ? theme.primary : AppColors::subtleText(),
              .radius = Radius::medium,
              .borderWidth = isChosen ? 2.5 : 1.});
    painter.setPen(Qt::NoPen);
    painter.setBrush(isChosen ? theme.primary : AppColors::subtleText());
    painter.drawRoundedRect(QRectF(-side / 4, side / 2 - 3, side / 2, 4), 2, 2); // its front
    painter.restore();
    const double glyph = side * 0.55;
    paintIcon(painter, iconOf(piece.type), {middle.x() - glyph / 2, middle.y() - glyph / 2, glyph, glyph}, theme.text);

    const QString name = piece.label.value_or(QString());
    const bool isNamed = !name.trimmed().isEmpty();
    paintText(painter, {box.left(), middle.y() + side / 2 + 3, box.width(), double(scaled(caption))},
              isNamed ? name : nameOf(piece.type),
              {.size = 12, .weight = isNamed ? 600 : 400, .color = isNamed ? theme.text : AppColors::subtleText()});
    if (!piece.channelNumber) return;
    const QRectF mark(middle.x() + side / 2 - scaled(10), middle.y() - side / 2 - 2, scaled(badge), scaled(badge));
    paintBox(painter, mark, {.fill = theme.text, .radius = mark.height() / 2});
    paintText(painter, mark, QString::number(*piece.channelNumber), {.size = 10, .weight = 700, .color = theme.card});
}

// ---- what is done with the chosen piece ----

void StageCanvas::alter(const PieceEdit &edit) {
    const int place = placeOf(chosenId);
    if (place < 0 || isReadOnly) return;
    StagePlotItem changed = *pieces[place];
    edit(changed);
    pieces[place] = shared(std::move(changed));
    unstoredId = chosenId;
    typing.typed();
    update();
}

void StageCanvas::moveTo(QPointF place) {
    const QPointF there = onStage(place, pieceSize());
    alter([there](StagePlotItem &piece) {
        piece.x = there.x();
        piece.y = there.y();
    });
}

void StageCanvas::turn(double degrees) {
    alter([degrees](StagePlotItem &piece) { piece.rotation = withinTurn(piece.rotation + degrees); });
}

void StageCanvas::store() {
    const int place = unstoredId.isEmpty() ? -1 : placeOf(unstoredId);
    unstoredId.clear();
    if (place < 0) return;
    (void)typing.put(changeOf(showPlace, [moved = pieces[place]](ShowSchedule &show) {
        changePiece(show, moved->id, [&moved](StagePlotItem &piece) {
            piece.x = moved->x;
            piece.y = moved->y;
            piece.rotation = moved->rotation;
        });
    }));
}

// ---- by pointer ----

void StageCanvas::mousePressEvent(QMouseEvent *event) {
    if (event->button() != Qt::LeftButton || isReadOnly) return;
    choose(pieceAt(event->position()));
    if (const int place = placeOf(chosenId); place >= 0) grabbedAt = event->position() - boxOf(*pieces[place]).center();
}

void StageCanvas::mouseMoveEvent(QMouseEvent *event) {
    if (!grabbedAt || !(event->buttons() & Qt::LeftButton)) return;
    const QPointF middle = event->position() - *grabbedAt;
    setCursor(Qt::ClosedHandCursor);
    moveTo({middle.x() / stage().width(), middle.y() / stage().height()});
}

void StageCanvas::mouseReleaseEvent(QMouseEvent *) {
    grabbedAt.reset();
    unsetCursor();
    store();
}

void StageCanvas::mouseDoubleClickEvent(QMouseEvent *event) {
    if (!isReadOnly && !pieceAt(event->position()).isEmpty()) nameWanted();
}

// ---- by keyboard ----

void StageCanvas::keyPressEvent(QKeyEvent *event) {
    const int place = placeOf(chosenId);
    if (place < 0) return QWidget::keyPressEvent(event);
    const double way = event->modifiers() & Qt::ShiftModifier ? bigStep : step;
    const QPointF at = onStage({pieces[place]->x, pieces[place]->y}, pieceSize());
    switch (event->key()) {
    case Qt::Key_Left:
        return moveTo(at - QPointF(way, 0));
    case Qt::Key_Right:
        return moveTo(at + QPointF(way, 0));
    case Qt::Key_Up:
        return moveTo(at - QPointF(0, way));
    case Qt::Key_Down:
        return moveTo(at + QPointF(0, way));
    case Qt::Key_R:
        return turn(event->modifiers() & Qt::ShiftModifier ? -turnOfKey : turnOfKey);
    case Qt::Key_Delete:
    case Qt::Key_Backspace:
        return removalWanted();
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return nameWanted();
    default:
        QWidget::keyPressEvent(event);
    }
}

void StageCanvas::focusInEvent(QFocusEvent *event) {
    QWidget::focusInEvent(event);
    if (pieces.isEmpty() || !chosenId.isEmpty()) return;
    if (event->reason() == Qt::TabFocusReason) choose(pieces.first()->id);
    if (event->reason() == Qt::BacktabFocusReason) choose(pieces.last()->id);
}

void StageCanvas::focusOutEvent(QFocusEvent *event) {
    QWidget::focusOutEvent(event);
    store();
}

// From piece to piece, and on from the last one.
bool StageCanvas::focusNextPrevChild(bool next) {
    const int place = placeOf(chosenId) + (next ? 1 : -1);
    if (place < 0 || place >= pieces.size()) return QWidget::focusNextPrevChild(next);
    choose(pieces[place]->id);
    return true;
}
