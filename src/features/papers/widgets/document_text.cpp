#include "features/papers/widgets/document_text.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/typesetting/document_font.h"
#include "core/values/picture.h"
#include "features/shared/domain/delta_text.h"
#include "features/shared/widgets/delta_document.h"

#include <QAbstractTextDocumentLayout>
#include <QScrollBar>

namespace {

constexpr double textSize = 12, lineHeight = 1.5, ownLineHeight = 1.36; // the last is the font's
constexpr int widthsAskedFor = 4;
constexpr int largestSide = 1600; // of a picture, in pixels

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

DocumentText::DocumentText(const Delta &text, QWidget *parent) : QTextBrowser(parent) {
    setFrameShape(NoFrame);
    setOpenLinks(false);
    setFocusPolicy(Qt::ClickFocus);
    setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    setWordWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    viewport()->setAutoFillBackground(false);
    QSizePolicy policy(QSizePolicy::Preferred, QSizePolicy::Preferred);
    policy.setHeightForWidth(true);
    setSizePolicy(policy);
    document()->setDocumentMargin(0);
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

// Setting the width back costs as much as setting it, so that is left to the painting.
void DocumentText::layOut(int width) const {
    if (document()->textWidth() == width) return;
    const QSignalBlocker quiet(document()->documentLayout()); // else it is painted again and again
    document()->setTextWidth(width);
    for (QScrollBar *bar : {horizontalScrollBar(), verticalScrollBar()}) bar->setRange(0, 0); // all of it is seen
}

int DocumentText::heightForWidth(int width) const {
    const auto known = heights.constFind(width);
    if (known != heights.cend()) return *known;
    layOut(width);
    if (heights.size() >= widthsAskedFor) heights.clear();
    return *heights.insert(width, int(std::ceil(document()->size().height())));
}

// All others scroll the page.
void DocumentText::keyPressEvent(QKeyEvent *event) {
    const bool isMeant = event->matches(QKeySequence::Copy) || event->matches(QKeySequence::SelectAll);
    isMeant ? QTextBrowser::keyPressEvent(event) : event->ignore();
}

void DocumentText::wheelEvent(QWheelEvent *event) { event->ignore(); }

void DocumentText::resizeEvent(QResizeEvent *) {}

void DocumentText::paintEvent(QPaintEvent *event) {
    layOut(viewport()->width());
    QTextBrowser::paintEvent(event);
}

QVariant DocumentText::loadResource(int type, const QUrl &name) {
    if (type == QTextDocument::ImageResource) (void)loadPicture(name);
    return QImage(1, 1, QImage::Format_ARGB32_Premultiplied);
}

Task<> DocumentText::loadPicture(QUrl name) {
    const QImage picture = co_await drawPicture(pictureInAddress(name.toString()), largestSide);
    if (picture.isNull()) co_return;
    document()->addResource(QTextDocument::ImageResource, name, picture);
    document()->markContentsDirty(0, document()->characterCount());
    heights.clear();
    updateGeometry();
}
