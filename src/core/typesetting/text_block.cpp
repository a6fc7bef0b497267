#include "core/typesetting/text_block.h"

#include "core/typesetting/document_font.h"

#include <QPainter>
#include <QTextLayout>

namespace {

// Letters are placed in fractions of a point: at their own size their widths would be rounded.
constexpr double unitsPerPoint = 20;
constexpr double tabStops = 36;                      // half an inch, as in word processors
constexpr double lineHeight = 1.15, baseline = 0.92; // of the type's size, whatever a script's own font would take

using Formats = QList<QTextLayout::FormatRange>;

struct SetLine {
    QString text;
    Formats formats;
    Qt::LayoutDirection direction;
};

QTextCharFormat formatOf(const TypeStyle &style) {
    QTextCharFormat format;
    format.setFont(documentFont(style.size * unitsPerPoint, style.isBold, style.isItalic));
    format.setFontUnderline(style.isUnderlined);
    format.setFontStrikeOut(style.isStruck);
    format.setForeground(style.color);
    if (style.background.isValid()) format.setBackground(style.background);
    if (!style.link.isEmpty()) {
        format.setAnchor(true);
        format.setAnchorHref(style.link);
    }
    return format;
}

SetLine joined(const QList<StyledText> &texts) {
    SetLine whole;
    for (const auto &[text, style] : texts) {
        const QString letters = QString(text).remove('\r');
        if (letters.isEmpty()) continue;
        whole.formats.append({int(whole.text.size()), int(letters.size()), formatOf(style)});
        whole.text += letters;
    }
    whole.text.replace('\n', QChar(QChar::LineSeparator));
    whole.direction = whole.text.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight;
    return whole;
}

SetLine part(const SetLine &whole, int start, int end) {
    SetLine line{whole.text.mid(start, end - start), {}, whole.direction};
    for (const QTextLayout::FormatRange &range : whole.formats) {
        const int from = std::max(range.start, start), to = std::min(range.start + range.length, end);
        if (from < to) line.formats.append({from - start, to - from, range.format});
    }
    return line;
}

void prepare(QTextLayout &layout, const SetLine &line) {
    QTextOption option(Qt::AlignLeft | Qt::AlignAbsolute);
    option.setTextDirection(line.direction);
    option.setUseDesignMetrics(true);
    option.setTabStopDistance(tabStops * unitsPerPoint);
    option.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    layout.setTextOption(option);
    layout.setFont(line.formats.first().format.font());
    layout.setFormats(line.formats);
    layout.setText(line.text);
}

// A layout belongs to the thread that made it. So a line is laid out again by whoever paints it.
template<class F> void withLayout(const SetLine &line, F use) {
    constexpr double anyWidth = 1e6;
    QTextLayout layout;
    prepare(layout, line);
    layout.beginLayout();
    QTextLine only = layout.createLine();
    only.setLineWidth(anyWidth);
    layout.endLayout();
    use(layout, only);
}

bool mayHavePictures(const QString &text) {
    return std::ranges::any_of(text, [](QChar c) { return c.isSurrogate() || (c >= u'\u2100' && c < u'\u2C00'); });
}

// Emoji are pictures, which a PDF doesn't take as letters.
void paintPictures(QPainter &painter, const QTextLine &line) {
    for (const QGlyphRun &run : line.glyphRuns()) {
        const QRawFont font = run.rawFont();
        if (font.fontTable("CBLC").isEmpty() && font.fontTable("COLR").isEmpty()) continue;
        const QRectF box = run.boundingRect();
        if (box.isEmpty()) continue;
        QImage image(box.size().toSize(), QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::transparent);
        QPainter(&image).drawGlyphRun(-box.topLeft(), run);
        painter.drawImage(box.translated(0, -line.ascent()), image);
    }
}

void paintLine(QPainter &painter, const SetLine &line) {
    const bool isPdf = painter.paintEngine()->type() == QPaintEngine::Pdf;
    withLayout(line, [&](const QTextLayout &layout, const QTextLine &only) {
        painter.scale(1 / unitsPerPoint, 1 / unitsPerPoint);
        layout.draw(&painter, {0, -only.ascent()});
        if (isPdf && mayHavePictures(line.text)) paintPictures(painter, only);
    });
}

double largestSize(const Formats &formats) {
    double size = 0;
    for (const QTextLayout::FormatRange &range : formats)
        size = std::max<double>(size, range.format.font().pixelSize());
    return size / unitsPerPoint;
}

void widenGaps(SetLine &line, double room) {
    if (line.text.contains('\t')) return; // which would jump to its next stop, beyond the edge
    const auto gaps = double(line.text.count(' '));
    for (QTextLayout::FormatRange &range : line.formats) {
        QFont font = range.format.font();
        if (gaps > 0) font.setWordSpacing(room / gaps);
        range.format.setFont(font);
    }
}

Strip stripOf(const SetLine &line, double size, double left, double leading) {
    Strip strip{.height = lineHeight * size + leading};
    if (!line.text.isEmpty())
        strip.drawings = {
            {{left, leading + baseline * size}, [line](QPainter &painter) { paintLine(painter, line); }, line.text}};
    return strip;
}

// Neither the first line of a text nor its last one stands alone on a page.
Block inCompany(Block lines) {
    if (lines.size() < 2) return lines;
    lines.first().staysWithNext = true;
    lines[lines.size() - 2].staysWithNext = true;
    return lines;
}

} // namespace

Block setText(const QList<StyledText> &texts, double width, const TextSetting &setting) {
    const SetLine whole = joined(texts);
    if (whole.text.isEmpty()) return {};
    QTextLayout layout;
    prepare(layout, whole);
    layout.beginLayout();
    Block lines;
    for (QTextLine each = layout.createLine(); each.isValid(); each = layout.createLine()) {
        each.setLineWidth(width * unitsPerPoint);
        const int start = each.textStart(), next = start + each.textLength();
        int end = next;
        while (end > start && whole.text[end - 1].isSpace()) --end;
        SetLine line = part(whole, start, end);
        const double room = std::max(0.0, width * unitsPerPoint - each.naturalTextWidth());
        const bool runsOn = next < whole.text.size() && whole.text[next - 1] != QChar::LineSeparator;
        if (setting.align == LineAlign::Justify && runsOn) widenGaps(line, room);
        const double left = setting.align == LineAlign::Right    ? room
                            : setting.align == LineAlign::Center ? room / 2
                                                                 : 0;
        lines.append(stripOf(line, largestSize(part(whole, start, std::max(next, start + 1)).formats),
                             left / unitsPerPoint, lines.isEmpty() ? 0 : setting.leading));
    }
    layout.endLayout();
    return inCompany(std::move(lines));
}

double widthOf(const StyledText &text) {
    const SetLine line = joined({text});
    if (line.text.isEmpty()) return 0;
    double width = 0;
    withLayout(line, [&width](const QTextLayout &, const QTextLine &only) { width = only.naturalTextWidth(); });
    return width / unitsPerPoint;
}
