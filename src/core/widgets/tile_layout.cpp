#include "core/widgets/tile_layout.h"

#include "core/theme/app_theme.h"

#include <cmath>

int tileColumns(double width, double textScale, int tiles, const TileOptions &options) {
    if (!options.breakpoints.isEmpty())
        return 1 + int(std::ranges::count_if(options.breakpoints, [&](int from) { return width >= from * textScale; }));
    const int most = std::max(1, options.maximumColumns > 0 ? options.maximumColumns : tiles);
    const double fitting = (width + options.spacing) / (options.minimumWidth * textScale + options.spacing);
    return std::clamp(int(fitting), 1, most);
}

TileLayout::TileLayout(QWidget *parent, TileOptions options) : FlowLayout(parent), options(std::move(options)) {}

QSize TileLayout::sizeHint() const {
    const int tiles = int(shownItems().size()),
              columns = options.maximumColumns > 0 ? std::min(tiles, options.maximumColumns) : tiles;
    if (columns == 0) return {0, 0};
    const int width = int(options.minimumWidth * textScale()) * columns + options.spacing * (columns - 1);
    const QMargins margins = contentsMargins();
    const int whole = width + margins.left() + margins.right();
    return {whole, heightForWidth(whole)};
}

int TileLayout::place(const QRect &box, bool move) const {
    const QRect inside = box.marginsRemoved(contentsMargins());
    const QList<QLayoutItem *> shown = shownItems();
    const int columns = tileColumns(inside.width(), textScale(), int(shown.size()), options);
    const double width = (inside.width() - (columns - 1.0) * options.spacing) / columns;
    const auto left = [&](int column) { return inside.left() + int(std::round(column * (width + options.spacing))); };
    const auto right = [&](int column) {
        return inside.left() + int(std::round(column * (width + options.spacing) + width));
    };

    int y = inside.top();
    for (int first = 0; first < shown.size(); first += columns) {
        const int end = std::min(first + columns, int(shown.size()));
        const auto heightOf = [&](int i) {
            QLayoutItem *item = shown[i];
            const int across = right(i - first) - left(i - first);
            return item->hasHeightForWidth() ? item->heightForWidth(across) : item->sizeHint().height();
        };
        int highest = 0;
        for (int i = first; i < end; ++i) highest = std::max(highest, heightOf(i));
        for (int i = first; move && i < end; ++i)
            shown[i]->setGeometry(
                {left(i - first), y, right(i - first) - left(i - first), options.equalHeights ? highest : heightOf(i)});
        y += highest + (end < shown.size() ? options.runSpacing : 0);
    }
    return y - box.top() + contentsMargins().bottom();
}
