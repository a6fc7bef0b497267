#include "features/papers/widgets/document_text.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/typesetting/document_font.h"
#include "core/values/picture.h"
#include "features/shared/domain/delta_text.h"
#include "features/shared/widgets/delta_document.h"

namespace {

constexpr double textSize = 12, lineHeight = 1.5, ownLineHeight = 1.36; // the last is the font's
constexpr int largestPictureSide = 1600;

bool isOfTheWeb(const Picture &picture) {
    return !picture.source.isEmpty() && pictureInAddress(picture.source).isEmpty();
}

QTextBlockFormat formatFor(const LineAttributes &line, double markWidth) {
    QTextBlockFormat format = formatOf(line);
    format.setLineHeight(100 * lineHeight / ownLineHeight, QTextBlockFormat::ProportionalHeight);
    if (!line.isItem()) return format;
    format.setLeftMargin(Space::xl * line.indent + markWidth);
    format.setTextIndent(-markWidth);
    return format;
}

QTextCharFormat formatFor(const TextAttributes &text, const LineAttributes &line) {
    QTextCharFormat format = formatOf(text);
    if (text.color.isEmpty()) format.setForeground(Qt::black);
    if (line.kind != LineKind::Heading) return format;
    format.setFontWeight(QFont::Bold);
    if (text.size == TextSize::Normal && line.level == 1) format.setProperty(QTextFormat::FontSizeAdjustment, 1);
    return format;
}

} // namespace

QFont paperFont(double size, bool isBold) {
    return withSerifs(TextStyle{.size = size, .weight = isBold ? 700 : 400}.font());
}

DocumentText::DocumentText(const Delta &text, QWidget *parent) : PageText(parent) {
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    document()->setDefaultFont(paperFont(textSize));
    write(text);
}

void DocumentText::write(const Delta &text) {
    const QStringList marks = itemMarks(text, "• ");
    const QFontMetricsF metrics(document()->defaultFont());
    QTextCursor cursor(document());
    cursor.beginEditBlock(); // else it is laid out after each piece
    for (qsizetype i = 0; i < text.size(); ++i) {
        const LineAttributes &line = text[i].attributes;
        if (i > 0) cursor.insertBlock();
        cursor.setBlockFormat(formatFor(line, metrics.horizontalAdvance(marks[i])));
        cursor.insertText(marks[i], formatFor(TextAttributes(), {}));
        for (const auto &[piece, attributes] : text[i].inserts) {
            if (isOfTheWeb(attributes.picture)) // it would have to be fetched
                cursor.insertText(attributes.picture.description, formatFor({.italic = true}, line));
            else
                cursor.insertText(piece, formatFor(attributes, line));
        }
    }
    cursor.endEditBlock();
}

QVariant DocumentText::loadResource(int type, const QUrl &name) {
    if (type == QTextDocument::ImageResource) (void)loadPicture(name);
    return QImage(1, 1, QImage::Format_ARGB32_Premultiplied);
}

Task<> DocumentText::loadPicture(QUrl name) {
    const QImage picture = co_await drawPicture(pictureInAddress(name.toString()), largestPictureSide);
    if (picture.isNull()) co_return;
    document()->addResource(QTextDocument::ImageResource, name, picture);
    document()->markContentsDirty(0, document()->characterCount());
    forgetHeights();
}
