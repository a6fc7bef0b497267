#include "core/services/text_pages.h"

#include "core/typesetting/delta_block.h"
#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/document_text.h"

namespace {

constexpr PageFormat format;
constexpr double millimetre = 72 / 25.4;
const QColor grey(0xFF616161);

bool isEmptyLine(const DeltaLine &line) { return line.inserts.isEmpty() && !line.attributes.isItem(); }

// People leave room for a signature by hand in the editor. In light markdown empty lines only part paragraphs.
Delta withSingleGaps(const Delta &delta) {
    Delta lines;
    for (const DeltaLine &line : delta)
        if (!isEmptyLine(line) || (!lines.isEmpty() && !isEmptyLine(lines.last()))) lines.append(line);
    return lines;
}

Block body(Delta delta, const QString &text) {
    for (DeltaLine &line : delta)
        for (DeltaInsert &insert : line.inserts) insert.text = withPlainQuotes(insert.text);
    return setDelta(hasParagraphElement(text) ? delta : withSingleGaps(delta), format.width());
}

Block setTitle(const QString &title) {
    return setText({{withPlainQuotes(title), {.size = 12, .isBold = true}}}, format.width());
}

Block signatureBlock(const Signature &signature) {
    constexpr double half = format.width() / 2;
    const TypeStyle small{.size = 8, .color = grey};
    const Block signer = setText({{"DIGITALLY SIGNED BY:", small}}, half) + space(8) +
                         picture(signature.picture, {half, 60}, Qt::AlignLeft) + space(4) +
                         setText({{withPlainQuotes(signature.signer), {.size = 10, .isBold = true}}}, half);
    const TextSetting right{.align = LineAlign::Right};
    const Block date =
        setText({{"DATE:", small}}, half, right) + space(4) + setText({{signature.date, {.size = 10}}}, half, right);
    const double height = std::max(heightOf(signer), heightOf(date));
    return space(40) + undivided(rule(format.width(), 16, 0.5) + space(10) +
                                 beside({{0, atBottom(height, signer)}, {half, atBottom(height, date)}}));
}

// Whoever signs the last page sees terms above the lines for both parties, which take up to 250 points.
Block withUndividedEnd(Block content, double height) {
    for (qsizetype i = content.size() - 2; i >= 0 && height > 0; --i) {
        content[i].staysWithNext = true;
        height -= content[i + 1].height;
    }
    return content;
}

} // namespace

QString withPlainQuotes(QString text) {
    for (QChar &c : text) {
        if (c == QChar(0x2018) || c == QChar(0x2019)) c = '\'';
        if (c == QChar(0x201C) || c == QChar(0x201D)) c = '"';
        if (c == QChar(0x2013) || c == QChar(0x2014)) c = '-';
    }
    return text;
}

TypesetDocument pressReleasePages(const QString &title, const QString &text) {
    return setOnPages(title, format, setTitle(title) + space(12) + body(readPressRelease(text), text));
}

TypesetDocument legalDocumentPages(const QString &name, const QString &text,
                                   const std::optional<Signature> &signature) {
    const Block content =
        withNext(setTitle(name) + space(millimetre) + rule(format.width(), 1, 1) + space(5 * millimetre) + space(20)) +
        body(readDocument(text), text) + space(12);
    const Block signing = signature ? signatureBlock(*signature) : Block();
    return setOnPages(name, format, withUndividedEnd(content + signing, heightOf(signing) + 300));
}
