#include "core/widgets/card.h"

#include "core/theme/paint.h"
#include "core/theme/shadow.h"

#include <QPaintEvent>

namespace {

// Belongs to a widget that holds cards: paints their shadows after the widget itself and before its children.
class ShadowPainter : public QObject {
public:
    static void follow(QWidget *parent) {
        for (QObject *child : parent->children())
            if (dynamic_cast<ShadowPainter *>(child)) return;
        parent->installEventFilter(new ShadowPainter(parent));
    }

protected:
    bool eventFilter(QObject *object, QEvent *event) override {
        if (event->type() != QEvent::Paint) return false;
        object->event(event);
        auto *parent = static_cast<QWidget *>(object);
        const QRect wanted = static_cast<QPaintEvent *>(event)->rect();
        QPainter painter(parent);
        for (QObject *child : parent->children()) {
            const auto *card = qobject_cast<Card *>(child);
            if (!card || card->isHidden()) continue;
            for (const BoxShadow &shadow : card->look().shadows)
                if (shadowBounds(card->geometry(), shadow).intersects(wanted))
                    paintShadow(painter, card->geometry(), card->look().radius, shadow);
        }
        return true;
    }

private:
    using QObject::QObject;
};

} // namespace

Card::Card(CardLook look, QWidget *parent) : QWidget(parent), style(std::move(look)) { castShadow(); }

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
              .radius = double(style.radius)});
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

void Card::castShadow() {
    QWidget *parent = parentWidget();
    if (!parent || (style.shadows.isEmpty() && shaded.isNull())) return;
    ShadowPainter::follow(parent);
    QRectF area;
    for (const BoxShadow &shadow : style.shadows) area |= shadowBounds(geometry(), shadow);
    parent->update(shaded | area.toAlignedRect());
    shaded = area.toAlignedRect();
}

#include "moc_card.cpp"
