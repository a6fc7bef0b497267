#include "core/widgets/card.h"

#include "core/theme/paint.h"
#include "core/theme/shadow.h"
#include "core/widgets/accessible_role.h"

#include <QAbstractScrollArea>
#include <QPaintEvent>

namespace {

QRectF shadowOf(const Card &card, const QRectF &box) {
    QRectF area;
    for (const BoxShadow &shadow : card.look().shadows) area |= shadowBounds(box, shadow);
    return area;
}

QRectF boxOn(const QWidget *ground, const Card &card) { return {card.mapTo(ground, QPoint()), card.size()}; }

// Belongs to a widget on which cards lie: paints their shadows after the widget itself and before its children.
class ShadowPainter : public QObject {
public:
    static ShadowPainter &of(QWidget *ground) {
        for (QObject *child : ground->children())
            if (auto *painter = dynamic_cast<ShadowPainter *>(child)) return *painter;
        return *new ShadowPainter(ground);
    }

    QList<QPointer<Card>> cards;

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() != QEvent::Paint) return false;
        object->event(event);
        auto *ground = static_cast<QWidget *>(object);
        const QRect wanted = static_cast<QPaintEvent *>(event)->rect();
        cards.removeIf([](const auto &card) { return !card; });
        QPainter painter(ground);
        for (const auto &card : cards) {
            if (!card->isVisible()) continue;
            const QRectF box = boxOn(ground, *card);
            if (!shadowOf(*card, box).intersects(wanted)) continue;
            for (const BoxShadow &shadow : card->look().shadows) paintShadow(painter, box, card->look().radius, shadow);
        }
        return true;
    }

private:
    explicit ShadowPainter(QWidget *ground) : QObject(ground) { ground->installEventFilter(this); }
};

} // namespace

Card::Card(CardLook look, QWidget *parent) : QWidget(parent), style(std::move(look)) {
    setAccessibleRole(this, QAccessible::Grouping); // of the controls of its record
    castShadow();
}

void Card::setLook(CardLook look) {
    style = std::move(look);
    castShadow();
    update();
}

void Card::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintBox(painter, rect(),
             {.fill = style.background,
              .border = style.border ? QColor(*style.border) : QColor(Qt::transparent),
              .radius = double(style.radius),
              .borderWidth = style.borderWidth});
}

bool Card::event(QEvent *event) {
    switch (event->type()) {
    case QEvent::Move:
    case QEvent::Resize:
    case QEvent::Show:
    case QEvent::Hide:
    case QEvent::ParentChange:
        castShadow();
        break;
    default:
        break;
    }
    return QWidget::event(event);
}

bool Card::eventFilter(QObject *object, QEvent *event) {
    if (event->type() == QEvent::Move || event->type() == QEvent::Resize) castShadow(); // of what it lies in
    return QWidget::eventFilter(object, event);
}

// The nearest widget with room for the whole shadow: one that only wraps the card would cut it.
QWidget *Card::findGround() {
    QWidget *place = parentWidget();
    while (place && place->parentWidget() && !place->isWindow()) {
        if (qobject_cast<Card *>(place) || qobject_cast<QAbstractScrollArea *>(place->parentWidget())) break;
        if (QRectF(place->rect()).contains(shadowOf(*this, boxOn(place, *this)))) break;
        place->installEventFilter(this);
        place = place->parentWidget();
    }
    return place;
}

void Card::castShadow() {
    if (style.shadows.isEmpty() && shaded.isNull()) return;
    QWidget *const place = findGround();
    if (ground && ground != place) {
        ShadowPainter::of(ground).cards.removeAll(this);
        ground->update(shaded);
        shaded = {};
    }
    if (place && ground != place) ShadowPainter::of(place).cards.append(this);
    ground = place;
    if (!ground) return;
    const QRect area = shadowOf(*this, boxOn(ground, *this)).toAlignedRect();
    ground->update(shaded | area);
    shaded = area;
}

#include "moc_card.cpp"
