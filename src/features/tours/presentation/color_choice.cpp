#include "features/tours/presentation/color_choice.h"

#include "core/theme/app_style.h"
#include "core/theme/icons.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"
#include "features/tours/domain/tour_colors.h"

#include <QAbstractButton>

namespace {

class Swatch : public QAbstractButton {
public:
    explicit Swatch(const TourColor &color) : color(QColor::fromRgba(color.argb)), isNone(color.key == u"none") {
        setFixedSize(40, 40);
        setCheckable(true);
        setAutoExclusive(true); // the arrow keys go from one to the next
        setCursor(Qt::PointingHandCursor);
        setProperty(cornerRadiusProperty, 20);
        const QString name = color.key.toString();
        nameControl(this, isNone ? "No color" : name.left(1).toUpper() + name.mid(1));
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const QRectF circle = QRectF(rect()).adjusted(4, 4, -4, -4);
        if (isChecked())
            paintBox(painter, rect(), {.border = AppTheme::current().primary, .radius = 20, .borderWidth = 3});
        paintBox(painter, circle, {.fill = color, .radius = 16});
        if (isNone) paintIcon(painter, AppIcon::close, circle.adjusted(7, 7, -7, -7), Qt::white);
    }

private:
    const QColor color;
    const bool isNone;
};

} // namespace

ColorChoice::ColorChoice(const QString &key, QWidget *parent) : QWidget(parent), chosen(key) {
    auto *row = new WrapLayout(this, {Space::xs, Space::xs});
    for (const TourColor &color : tourColors) {
        auto *swatch = new Swatch(color);
        swatch->setChecked(color.key == key);
        connect(swatch, &Swatch::clicked, this, [this, &color] { chosen = color.key.toString(); });
        row->addWidget(swatch);
    }
}
