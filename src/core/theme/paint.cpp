#include "core/theme/paint.h"

#include "core/theme/kept_pictures.h"
#include "core/theme/text_width.h"

#include <QFontMetricsF>
#include <QTextLayout>

namespace {

constexpr double largestKeptCorner = 64;
constexpr size_t mostKeptBoxes = 300;

bool isBordered(const Box &box) { return box.border.alpha() > 0 && box.borderWidth > 0; }

void paintOutline(QPainter &painter, const QRectF &rect, const Box &box) {
    const double inset = isBordered(box) ? box.borderWidth / 2 : 0;
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(isBordered(box) ? QPen(box.border, box.borderWidth) : QPen(Qt::NoPen));
    painter.setBrush(box.fill);
    const double radius = std::max(0.0, box.radius - inset);
    painter.drawRoundedRect(rect.adjusted(inset, inset, -inset, -inset), radius, radius);
}

const StretchedBox &stretched(const Box &box, double ratio) {
    using Key = std::tuple<QRgb, QRgb, double, double, double>;
    static std::map<Key, StretchedBox> known;
    const Key key{box.fill.rgba(), isBordered(box) ? box.border.rgba() : 0, box.radius, box.borderWidth, ratio};
    if (const auto found = known.find(key); found != known.end()) return found->second;
    if (known.size() >= mostKeptBoxes) known.clear(); // colours that fade leave many behind
    const int corner = int(std::ceil(std::max(box.radius, isBordered(box) ? box.borderWidth : 0) * ratio));
    const int side = 2 * corner + StretchedBox::middle;
    QPixmap picture(side, side);
    picture.fill(Qt::transparent);
    QPainter painter(&picture);
    painter.scale(ratio, ratio);
    paintOutline(painter, {0, 0, side / ratio, side / ratio}, box);
    painter.end();
    return known[key] = {picture, corner, box.fill};
}

} // namespace

void paintBox(QPainter &painter, const QRectF &whole, const Box &wanted) {
    if (wanted.fill.alpha() == 0 && !isBordered(wanted)) return;
    painter.save();
    Box box = wanted;
    QRectF rect = whole;
    if (box.open) { // shows its part of a larger box
        painter.setClipRect(whole, Qt::IntersectClip);
        const double beyond = 2 * box.radius + box.borderWidth;
        const auto past = [&](Qt::Edge edge) { return box.open & edge ? beyond : 0; };
        rect.adjust(-past(Qt::LeftEdge), -past(Qt::TopEdge), past(Qt::RightEdge), past(Qt::BottomEdge));
    }
    box.radius = std::min({box.radius, rect.width() / 2, rect.height() / 2});
    const auto pixels = box.radius <= largestKeptCorner ? pixelsOf(painter, rect) : std::nullopt;
    if (pixels)
        paintStretched(painter, *pixels, stretched(box, painter.device()->devicePixelRatioF()));
    else
        paintOutline(painter, rect, box);
    painter.restore();
}

void paintText(QPainter &painter, const QRectF &rect, const QString &text, const TextStyle &style,
               Qt::Alignment alignment) {
    if (text.isEmpty()) return;
    const QFont font = style.font();
    painter.save();
    painter.setLayoutDirection(Qt::LayoutDirectionAuto); // each text has its own
    painter.setFont(font);
    painter.setPen(style.color);
    const bool fits = textWidth(text, style) <= rect.width() + 0.5;
    painter.drawText(rect, int(alignment) | Qt::TextSingleLine | Qt::TextDontClip,
                     fits ? text : QFontMetricsF(font).elidedText(shownPart(text), Qt::ElideRight, rect.width()));
    painter.restore();
}

QStringList breakLines(const QString &whole, const QFont &font, double width, int maxLines) {
    const QString text = shownPart(whole);
    const QTextOption option = [] {
        QTextOption wrapping;
        wrapping.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
        return wrapping;
    }();
    QStringList lines;
    qsizetype start = 0; // of the paragraph
    for (const QString &paragraph : text.split('\n')) {
        QTextLayout layout(paragraph, font);
        layout.setTextOption(option);
        layout.beginLayout();
        for (QTextLine line = layout.createLine(); line.isValid(); line = layout.createLine()) {
            if (lines.size() + 1 == maxLines) {
                const QString rest = text.mid(start + line.textStart()).replace('\n', ' ');
                return lines << QFontMetricsF(font).elidedText(rest, Qt::ElideRight, width);
            }
            line.setLineWidth(width);
            lines << paragraph.mid(line.textStart(), line.textLength()).trimmed();
        }
        start += paragraph.size() + 1;
    }
    return lines;
}

void paintChevron(QPainter &painter, const QRectF &box, Qt::ArrowType direction, QColor color) {
    const double reach = box.width() * 0.25;
    QPolygonF line{{-reach, -reach / 2}, {0, reach / 2}, {reach, -reach / 2}};
    const double degrees = direction == Qt::UpArrow      ? 180
                           : direction == Qt::LeftArrow  ? 90
                           : direction == Qt::RightArrow ? -90
                                                         : 0;
    painter.save();
    painter.setRenderHint(QPainter::Antialiasing);
    painter.translate(box.center());
    painter.rotate(degrees);
    painter.setBrush(Qt::NoBrush);
    painter.setPen(QPen(color, box.width() / 11, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter.drawPolyline(line);
    painter.restore();
}

QColor blend(QColor below, QColor above) {
    if (below.alpha() == 0) return above;
    const double a = above.alphaF(), b = below.alphaF() * (1 - a), sum = a + b;
    if (sum == 0) return Qt::transparent;
    const auto mix = [&](double top, double bottom) { return float((top * a + bottom * b) / sum); };
    return QColor::fromRgbF(mix(above.redF(), below.redF()), mix(above.greenF(), below.greenF()),
                            mix(above.blueF(), below.blueF()), float(sum));
}
