#include "core/widgets/word_mark.h"

#include "core/theme/logo.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"

#include <QFontMetricsF>
#include <QPainter>

namespace {

constexpr int sign = 32;

struct Syllable {
    const char *text;
    int weight;
    TextStyle style() const {
        TextStyle style = textStyle(TextRole::titleLarge);
        style.weight = weight;
        return style;
    }
    double width() const { return QFontMetricsF(style().font()).horizontalAdvance(text); }
};
constexpr Syllable name[] = {{"Vel", 800}, {"quarin", 500}};

} // namespace

WordMark::WordMark(QWidget *parent) : QWidget(parent) {
    setAccessibleName("Velquarin");
    setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
}

QSize WordMark::sizeHint() const {
    return {scaled(sign) + Space::s + int(std::ceil(name[0].width() + name[1].width())), scaled(sign)};
}

QSize WordMark::minimumSizeHint() const { return {scaled(sign), scaled(sign)}; }

void WordMark::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    const double side = scaled(sign);
    paintLogo(painter, {0, (height() - side) / 2, side, side});
    QRectF rest(side + Space::s, 0, width() - side - Space::s, height());
    for (const Syllable &syllable : name) {
        paintText(painter, rest, syllable.text, syllable.style(), Qt::AlignLeft | Qt::AlignVCenter);
        rest.setLeft(rest.left() + syllable.width());
    }
}
