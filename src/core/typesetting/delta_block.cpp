#include "core/typesetting/delta_block.h"

#include "core/values/picture.h"
#include "features/shared/domain/delta_text.h"

#include <QPainter>

namespace {

constexpr double bodySize = 10, leading = 2, gap = 12, indentWidth = 18;
const QColor linkColor(0xFF1565C0);

double sizeOf(TextSize size) {
    switch (size) {
    case TextSize::Small:
        return 0.75 * bodySize;
    case TextSize::Large:
        return 1.5 * bodySize;
    case TextSize::Huge:
        return 2.5 * bodySize;
    case TextSize::Normal:
        break;
    }
    return bodySize;
}

double headingSize(int level) { return bodySize + std::max(0, 3 - level); }

TypeStyle styleOf(const TextAttributes &text, const LineAttributes &line) {
    const bool isHeading = line.kind == LineKind::Heading;
    const bool hasOwnSize = text.size != TextSize::Normal;
    return {.size = isHeading && !hasOwnSize ? headingSize(line.level) : sizeOf(text.size),
            .isBold = text.bold || isHeading,
            .isItalic = text.italic,
            .isUnderlined = text.underline,
            .isStruck = text.strike,
            .color = !text.color.isEmpty() ? QColor(text.color)
                     : text.link.isEmpty() ? QColor(Qt::black)
                                           : linkColor,
            .background = QColor(text.background),
            .link = text.link};
}

// Those of the web would have to be fetched; their descriptions stand for them.
Block pictureOf(const Picture &source, double width, LineAlign align) {
    constexpr int largestSide = 2000;
    constexpr double pointsPerPixel = 0.75; // of a web page
    const QImage image = readPicture(pictureInAddress(source.source), largestSide);
    if (image.isNull()) return setText({{source.description, {.size = bodySize, .isItalic = true}}}, width);
    QSizeF size = QSizeF(image.size()) * pointsPerPixel;
    if (source.width > 0) size *= source.width * pointsPerPixel / size.width();
    if (size.width() > width) size *= width / size.width();
    const Qt::Alignment side = align == LineAlign::Center  ? Qt::AlignHCenter
                               : align == LineAlign::Right ? Qt::AlignRight
                                                           : Qt::AlignLeft;
    return picture(image, {width, size.height()}, side);
}

// A picture stands between the lines.
Block setLine(const DeltaLine &line, double width) {
    Block block;
    QList<StyledText> texts;
    const auto setTexts = [&] {
        block += setText(std::exchange(texts, {}), width, {.align = line.attributes.align, .leading = leading});
    };
    for (const DeltaInsert &insert : line.inserts) {
        if (insert.attributes.picture.source.isEmpty()) {
            texts.append({insert.text, styleOf(insert.attributes, line.attributes)});
            continue;
        }
        setTexts();
        block += pictureOf(insert.attributes.picture, width, line.attributes.align);
    }
    setTexts();
    return block;
}

Block withBar(Block quote) {
    for (Strip &strip : quote)
        strip.drawings.prepend({{-indentWidth / 2, 0}, [height = strip.height](QPainter &painter) {
                                    painter.fillRect(QRectF(0, 0, 1.5, height), QColor(0xFFBDBDBD));
                                }});
    return quote;
}

Block setItem(const DeltaLine &line, const QString &mark, double left, double width) {
    const StyledText sign{mark, {.size = bodySize}};
    const bool isNumber = line.attributes.kind == LineKind::NumberedItem;
    const double room = std::max(widthOf(sign), isNumber ? indentWidth : 0);
    return beside({{left, setText({sign}, room + 1)}, {left + room, setLine(line, width - left - room)}});
}

Block setWithIndent(const DeltaLine &line, const QString &mark, double width) {
    const auto &[kind, level, indent, align] = line.attributes;
    const double left = indentWidth * std::min(indent, 8);
    if (line.attributes.isItem()) return setItem(line, mark, left, width);
    if (kind == LineKind::Quote)
        return beside({{left + indentWidth, withBar(setLine(line, width - left - indentWidth))}});
    const Block block = beside({{left, setLine(line, width - left)}});
    return kind == LineKind::Heading ? withNext(block) : block;
}

// Many write their headings in bold or in capitals.
bool isHeadline(const DeltaLine &line, const Block &block) {
    return block.size() <= 2 && std::ranges::all_of(line.inserts, [](const DeltaInsert &insert) {
               return insert.attributes.bold || insert.text == insert.text.toUpper();
           });
}

// Headings stand by what follows, lists by what they belong to.
double roomBetween(const LineAttributes &above, const LineAttributes &below, int emptyLines) {
    if (above.kind == LineKind::Heading) return 4;
    if (below.kind == LineKind::Heading) return 16;
    if (emptyLines > 0) return emptyLines * gap;
    if (above == below || (above.isItem() && below.isItem())) return leading;
    return below.isItem() ? gap / 2 : gap;
}

} // namespace

Block setDelta(const Delta &delta, double width) {
    const QStringList marks = itemMarks(delta, "- ");
    Block whole;
    qsizetype above = 0; // the last line that isn't empty
    int headlines = 0;   // in a row; more than three are a text in bold
    for (qsizetype i = 0; i < delta.size(); ++i) {
        const Block block = setWithIndent(delta[i], marks[i], width);
        if (block.isEmpty()) continue;
        if (!whole.isEmpty()) {
            const bool isList = delta[i].attributes.isItem() && !delta[above].attributes.isItem();
            if (isList || (headlines > 0 && headlines <= 3)) whole.last().staysWithNext = true; // it introduces this
            const Block room = space(roomBetween(delta[above].attributes, delta[i].attributes, int(i - above) - 1));
            whole += whole.last().staysWithNext ? withNext(room) : room;
        }
        whole += block;
        headlines = isHeadline(delta[i], block) ? headlines + 1 : 0;
        above = i;
    }
    return whole;
}
