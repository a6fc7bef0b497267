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
    return undivided(space(40) + rule(format.width(), 16, 0.5) + space(10) +
                     beside({{0, atBottom(height, signer)}, {half, atBottom(height, date)}}));
}

// Whoever signs the last page sees a few lines of the terms above the blanks there. A form that is full of them is
// divided all the same.
Block withUndividedEnd(Block content) {
    static const QRegularExpression blank("[_.…]{4}");
    constexpr int fewLines = 6; // a heading and the party's name may be among them
    const auto hasBlank = [](const Drawing &drawing) { return drawing.text.contains(blank); };
    int missing = fewLines;
    double room = format.height() / 2;
    for (qsizetype i = content.size() - 1; i >= 0 && missing > 0 && room > 0; --i) {
        Strip &line = content[i];
        line.staysWithNext = true;
        room -= line.height;
        if (!line.isSpace) missing = std::ranges::any_of(line.drawings, hasBlank) ? fewLines : missing - 1;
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
    Block content =
        withNext(setTitle(name) + space(millimetre) + rule(format.width(), 1, 1) + space(5 * millimetre) + space(20)) +
        body(readDocument(text), text) + space(12);
    content = withUndividedEnd(std::move(content));
    if (signature) content += signatureBlock(*signature);
    return setOnPages(name, format, content);
}
