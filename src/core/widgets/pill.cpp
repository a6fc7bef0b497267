#include "core/widgets/pill.h"

#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/text_width.h"

namespace {

constexpr int iconSide = 11, dotSide = 6;

} // namespace

Pill::Pill(const QString &text, PillLook look, QWidget *parent) : QLabel(text, parent), look(std::move(look)) {
    setTextFormat(Qt::PlainText);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void Pill::setLook(PillLook wanted) {
    look = std::move(wanted);
    updateGeometry();
    update();
}

TextStyle Pill::style() const {
    return {.size = 11, .weight = 600, .letterSpacing = look.letterSpacing, .color = look.color};
}

double Pill::markWidth() const {
    return look.icon || look.dot ? scaled(look.icon ? iconSide : dotSide) + Space::xs : 0;
}

QSize Pill::sizeHint() const {
    const double width = markWidth() + textWidth(text(), style()) + 2 * Space::s;
    return {int(std::ceil(width)) + 1, int(std::ceil(QFontMetricsF(style().font()).height())) + 2 * 3};
}

void Pill::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    paintBox(painter, rect(),
             {.fill = look.background,
              .border = look.border ? QColor(*look.border) : QColor(Qt::transparent),
              .radius = height() / 2.0});
    const double side = scaled(look.icon ? iconSide : dotSide);
    const QRectF mark(Space::s, (height() - side) / 2, side, side);
    if (look.icon) paintIcon(painter, *look.icon, mark, look.color);
    if (look.dot) paintBox(painter, mark, {.fill = *look.dot, .radius = side / 2});
    paintText(painter, QRectF(rect()).adjusted(Space::s + markWidth(), 0, 0, 0), text(), style(),
              Qt::AlignLeft | Qt::AlignVCenter);
}
