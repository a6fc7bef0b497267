#include "features/shared/widgets/delta_document.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"

#include <QTextBlock>

namespace {

enum Property { textAttributes = QTextFormat::UserProperty + 1, lineAttributes };

constexpr int widestPicture = 400;
constexpr double ownLineHeight = 1.21; // of the font: what a proportional height is measured by

// Sizes as steps of the font's own: the nearest to what the stored HTML asks for.
int sizeStep(TextSize size) {
    switch (size) {
    case TextSize::Small:
        return -1;
    case TextSize::Large:
        return 2;
    case TextSize::Huge:
        return 4;
    case TextSize::Normal:
        break;
    }
    return 0;
}

Qt::Alignment alignmentOf(LineAlign align) {
    switch (align) {
    case LineAlign::Center:
        return Qt::AlignHCenter;
    case LineAlign::Right:
        return Qt::AlignRight | Qt::AlignAbsolute;
    case LineAlign::Justify:
        return Qt::AlignJustify;
    case LineAlign::Left:
        break;
    }
    return Qt::AlignLeft | Qt::AlignAbsolute;
}

QTextCharFormat pictureFormat(const Picture &picture) {
    QTextImageFormat format;
    format.setName(picture.source);
    if (picture.width > 0) format.setWidth(std::min(picture.width, widestPicture));
    if (picture.height > 0 && picture.width <= widestPicture) format.setHeight(picture.height);
    return format;
}

template<class Visit> void eachFragment(const QTextBlock &block, int from, int to, Visit visit) {
    for (auto i = block.begin(); !i.atEnd(); ++i) {
        const QTextFragment fragment = i.fragment();
        const int start = std::max(from, fragment.position()),
                  end = std::min(to, fragment.position() + fragment.length());
        if (start < end) visit(start, end, fragment);
    }
}

// Pasted text has soft breaks also where they would be read again as lines of their own.
Delta brokenSoftly(const DeltaLine &line) {
    Delta lines{{{}, line.attributes}};
    for (const DeltaInsert &insert : line.inserts) {
        const QStringList parts = insert.text.split(QChar::LineSeparator);
        lines.last().append(parts.first(), insert.attributes);
        for (qsizetype i = 1; i < parts.size(); ++i) {
            lines.append({{}, line.attributes});
            lines.last().append(parts[i], insert.attributes);
        }
    }
    return lines;
}

Delta deltaBetween(const QTextDocument &document, int from, int to) {
    Delta delta;
    for (QTextBlock block = document.findBlock(from); block.isValid() && block.position() <= to; block = block.next()) {
        DeltaLine line{{}, attributesOf(block)};
        eachFragment(block, from, to, [&](int start, int end, const QTextFragment &fragment) {
            QString text = fragment.text().mid(start - fragment.position(), end - start);
            TextAttributes attributes = attributesOf(fragment.charFormat());
            if (!fragment.charFormat().isImageFormat()) { // typed beside a picture, it took over the picture's format
                attributes.picture = {};
                text.remove(QChar::ObjectReplacementCharacter);
            }
            line.append(text, attributes);
        });
        delta += line.attributes.isItem() ? Delta{line} : brokenSoftly(line);
    }
    return delta;
}

} // namespace

QTextCharFormat formatOf(const TextAttributes &attributes) {
    if (attributes == TextAttributes()) return {};
    QTextCharFormat format =
        attributes.picture.source.isEmpty() ? QTextCharFormat() : pictureFormat(attributes.picture);
    format.setProperty(textAttributes, QVariant::fromValue(attributes));
    if (attributes.bold) format.setFontWeight(QFont::Bold);
    if (attributes.italic) format.setFontItalic(true);
    if (attributes.underline || !attributes.link.isEmpty()) format.setFontUnderline(true);
    if (attributes.strike) format.setFontStrikeOut(true);
    if (attributes.size != TextSize::Normal)
        format.setProperty(QTextFormat::FontSizeAdjustment, sizeStep(attributes.size));
    if (!attributes.color.isEmpty()) format.setForeground(QColor(attributes.color));
    if (!attributes.background.isEmpty()) format.setBackground(QColor(attributes.background));
    return format;
}

QTextBlockFormat formatOf(const LineAttributes &attributes) {
    QTextBlockFormat format;
    format.setProperty(lineAttributes, QVariant::fromValue(attributes));
    format.setAlignment(alignmentOf(attributes.align));
    format.setLineHeight(textStyle(TextRole::bodyMedium).lineHeight * 100 / ownLineHeight,
                         QTextBlockFormat::ProportionalHeight);
    const bool isSetIn = attributes.isItem() || attributes.kind == LineKind::Quote;
    format.setLeftMargin(Space::xl * (attributes.indent + (isSetIn ? 1 : 0)));
    if (attributes.kind == LineKind::Heading) format.setTopMargin(Space::s);
    return format;
}

TextAttributes attributesOf(const QTextCharFormat &format) {
    return format.property(textAttributes).value<TextAttributes>();
}

LineAttributes attributesOf(const QTextBlock &line) {
    return line.blockFormat().property(lineAttributes).value<LineAttributes>();
}

Delta deltaOf(const QTextDocument &document) { return deltaBetween(document, 0, document.characterCount()); }

Delta deltaOf(const QTextCursor &selection) {
    return deltaBetween(*selection.document(), selection.selectionStart(), selection.selectionEnd());
}

void insertDelta(QTextCursor cursor, const Delta &delta) {
    cursor.beginEditBlock();
    cursor.removeSelectedText();
    const bool fillsLine = cursor.atBlockStart() && (cursor.atBlockEnd() || delta.size() > 1);
    for (qsizetype i = 0; i < delta.size(); ++i) {
        const QTextBlockFormat format = formatOf(delta[i].attributes);
        if (i > 0)
            cursor.insertBlock(format, {});
        else if (fillsLine && cursor.blockFormat() != format) // undone, this moves the cursor
            cursor.setBlockFormat(format);
        for (const DeltaInsert &insert : delta[i].inserts) cursor.insertText(insert.text, formatOf(insert.attributes));
    }
    cursor.endEditBlock();
}

void changeText(QTextCursor selection, const std::function<void(TextAttributes &)> &change) {
    struct Piece {
        int start, end;
        TextAttributes attributes;
    };
    QList<Piece> pieces;
    const int from = selection.selectionStart(), to = selection.selectionEnd();
    for (QTextBlock block = selection.document()->findBlock(from); block.isValid() && block.position() < to;
         block = block.next())
        eachFragment(block, from, to, [&](int start, int end, const QTextFragment &fragment) {
            pieces.append({start, end, attributesOf(fragment.charFormat())});
        });
    selection.beginEditBlock();
    for (Piece &piece : pieces) {
        change(piece.attributes);
        selection.setPosition(piece.start);
        selection.setPosition(piece.end, QTextCursor::KeepAnchor);
        selection.setCharFormat(formatOf(piece.attributes));
    }
    selection.endEditBlock();
}

void changeLines(QTextCursor selection, const std::function<void(LineAttributes &)> &change) {
    const int to = selection.selectionEnd();
    QTextBlock block = selection.document()->findBlock(selection.selectionStart());
    selection.beginEditBlock();
    do { // a selection that ends before a line's first character leaves that line alone
        LineAttributes attributes = attributesOf(block);
        change(attributes);
        if (attributes.kind != LineKind::Heading) attributes.level = 0;
        selection.setPosition(block.position());
        selection.setBlockFormat(formatOf(attributes));
        block = block.next();
    } while (block.isValid() && block.position() < to);
    selection.endEditBlock();
}
