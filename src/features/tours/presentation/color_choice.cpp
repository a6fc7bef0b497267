#include "features/tours/presentation/color_choice.h"

#include "core/theme/measures.h"
#include "core/widgets/color_swatch.h"
#include "core/widgets/wrap_layout.h"
#include "features/tours/domain/tour_colors.h"

namespace {

ColorSwatch *swatchOf(const TourColor &color) {
    const QColor shown = QColor::fromRgba(color.argb);
    if (color.key == u"none") return new ColorSwatch(shown, "No color", AppIcon::close);
    const QString name = color.key.toString();
    return new ColorSwatch(shown, name.left(1).toUpper() + name.mid(1));
}

} // namespace

ColorChoice::ColorChoice(const QString &key, QWidget *parent) : QWidget(parent) {
    auto *row = new WrapLayout(this, {Space::xs, Space::xs});
    for (const TourColor &color : tourColors) {
        auto *swatch = swatchOf(color);
        connect(swatch, &ColorSwatch::clicked, this, [this, &color] { chosen = color.key.toString(); });
        row->addWidget(swatch);
        swatches << swatch;
    }
    setKey(key);
}

void ColorChoice::setKey(const QString &key) {
    chosen = key;
    for (int i = 0; i < swatches.size(); ++i) swatches[i]->setChecked(tourColors[i].key == key);
}
