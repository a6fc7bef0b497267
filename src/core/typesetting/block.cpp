#include "core/typesetting/block.h"

#include <QPainter>

namespace {

constexpr double nothing = 0.001; // sums of heights differ by less

struct Place {
    double top, bottom;
    const Strip *strip;
};

QList<Place> placesIn(const Block &block) {
    QList<Place> places;
    double y = 0;
    for (const Strip &strip : block) {
        places.append({y, y + strip.height, &strip});
        y += strip.height;
    }
    return places;
}

bool isDividedAt(const QList<Place> &places, double y) {
    if (places.isEmpty() || places.last().bottom < y + nothing) return true;
    return std::ranges::upper_bound(places, y - nothing, {}, &Place::bottom)->bottom < y + nothing;
}

} // namespace

double heightOf(const Block &block) {
    double height = 0;
    for (const Strip &strip : block) height += strip.height;
    return height;
}

Block space(double height) { return {{.height = height, .isSpace = true}}; }

Block spring() { return {{.staysWithNext = true, .isSpring = true}}; }

Block rule(double width, double height, double thickness, const QColor &color) {
    const QRectF line(0, (height - thickness) / 2, width, thickness);
    return {
        {.height = height, .drawings = {{{}, [line, color](QPainter &painter) { painter.fillRect(line, color); }}}}};
}

Block picture(const QImage &image, QSizeF box, Qt::Alignment alignment) {
    const QSizeF size = QSizeF(image.size()).scaled(box, Qt::KeepAspectRatio);
    const double room = box.width() - size.width();
    const double left = alignment & Qt::AlignHCenter ? room / 2 : alignment & Qt::AlignRight ? room : 0;
    const QRectF place({left, (box.height() - size.height()) / 2}, size);
    return {{.height = box.height(), .drawings = {{{}, [place, image](QPainter &painter) {
                                                       painter.setRenderHints(QPainter::SmoothPixmapTransform);
                                                       painter.drawImage(place, image);
                                                   }}}}};
}

Block filled(QSizeF box, double radius, const QColor &color, const Block &content) {
    Strip strip{.height = box.height(), .drawings = {{{}, [box, radius, color](QPainter &painter) {
                                                          painter.setRenderHint(QPainter::Antialiasing);
                                                          painter.setPen(Qt::NoPen);
                                                          painter.setBrush(color);
                                                          painter.drawRoundedRect(QRectF({}, box), radius, radius);
                                                      }}}};
    const double above = (box.height() - heightOf(content)) / 2;
    for (const Place &place : placesIn(content))
        for (Drawing drawing : place.strip->drawings) {
            drawing.place.ry() += above + place.top;
            strip.drawings.append(std::move(drawing));
        }
    return {strip};
}

Block beside(const QList<Column> &columns) {
    QList<QList<Place>> places;
    QList<double> ends;
    for (const Column &column : columns) {
        places.append(placesIn(column.block));
        for (const Place &place : places.last()) ends.append(place.bottom);
    }
    std::ranges::sort(ends);
    Block row;
    double top = 0;
    for (const double end : ends) {
        if (end < top + nothing ||
            !std::ranges::all_of(places, [end](const auto &column) { return isDividedAt(column, end); }))
            continue;
        Strip strip{.height = end - top};
        for (qsizetype i = 0; i < columns.size(); ++i) {
            auto place = std::ranges::lower_bound(places[i], top - nothing, {}, &Place::top);
            for (; place != places[i].end() && place->top <= end - nothing; ++place) {
                for (Drawing drawing : place->strip->drawings) {
                    drawing.place += QPointF(columns[i].left, place->top - top);
                    strip.drawings.append(std::move(drawing));
                }
                strip.staysWithNext |= place->strip->staysWithNext && place->bottom > end - nothing;
            }
        }
        row.append(std::move(strip));
        top = end;
    }
    return row;
}

Block atBottom(double height, Block block) { return space(std::max(0.0, height - heightOf(block))) + block; }

Block undivided(Block block) {
    for (qsizetype i = 0; i + 1 < block.size(); ++i) block[i].staysWithNext = true;
    return block;
}

Block withNext(Block block) {
    for (Strip &strip : block) strip.staysWithNext = true;
    return block;
}
