#include "core/widgets/text_label.h"

#include "core/theme/app_colors.h"
#include "core/theme/paint.h"
#include "core/theme/text_width.h"
#include "core/widgets/tool_tip.h"

#include <QHelpEvent>
#include <QPainter>

namespace {

int widthOf(const QString &text, const TextStyle &style) {
    double width = 0;
    for (const QString &line : shownPart(text).split('\n')) width = std::max(width, textWidth(line, style));
    return int(std::ceil(width));
}

} // namespace

TextStyle TextLook::style() const {
    TextStyle style = textStyle(role);
    if (color) style.color = *color;
    if (weight) style.weight = *weight;
    if (size) style.size = *size;
    if (letterSpacing) style.letterSpacing = *letterSpacing;
    if (lineHeight) style.lineHeight = *lineHeight;
    style.italic = italic;
    return style;
}

TextLabel::TextLabel(const QString &text, TextLook look, QWidget *parent) : QLabel(text, parent) {
    setTextFormat(Qt::PlainText);
    setLook(look);
}

void TextLabel::setLook(TextLook look) {
    wanted = look;
    measures = {};
    setWordWrap(wanted.maxLines != 1); // QLabel asks for height by width only then
    updateGeometry();
    update();
}

double TextLabel::lineHeight() const {
    const TextStyle style = wanted.style();
    return style.lineHeight > 0 ? style.size * style.lineHeight * textScale() : QFontMetricsF(style.font()).height();
}

// Layouts ask for several widths again and again, and shaping text is what costs most of the time of showing a page.
TextLabel::Measured &TextLabel::measured() const {
    if (measures.text != text() || measures.width < 0) measures = {text(), widthOf(text(), wanted.style()), {}};
    return measures;
}

const QStringList &TextLabel::linesFor(int width) const {
    Measured &known = measured();
    const auto found = known.lines.constFind(width);
    if (found != known.lines.cend()) return *found;
    if (known.lines.size() > 4) known.lines.clear();
    const bool fits = known.width <= width && (wanted.maxLines == 0 || !text().contains('\n'));
    return *known.lines.insert(width, fits ? shownPart(text()).split('\n')
                                           : breakLines(text(), wanted.style().font(), width, wanted.maxLines));
}

qsizetype TextLabel::lineCount(int width) const {
    if (wanted.maxLines == 1) return 1;
    if (measured().width <= width && !text().contains('\n')) return 1;
    return std::max<qsizetype>(1, linesFor(width).size());
}

QSize TextLabel::sizeHint() const {
    const QMargins margins = contentsMargins();
    const int width = measured().width + margins.left() + margins.right();
    return {width, heightForWidth(width)};
}

QSize TextLabel::minimumSizeHint() const {
    const QSize narrow(int(24 * textScale()), int(std::ceil(lineHeight())));
    return narrow.grownBy(contentsMargins()).boundedTo(sizeHint());
}

int TextLabel::heightForWidth(int width) const {
    const QMargins margins = contentsMargins();
    const qsizetype lines = lineCount(width - margins.left() - margins.right());
    return int(std::ceil(lineHeight() * double(lines))) + margins.top() + margins.bottom();
}

bool TextLabel::isCut() const {
    return wanted.maxLines > 0 && linesFor(contentsRect().width()).last().endsWith(u'…') && !text().endsWith(u'…');
}

bool TextLabel::event(QEvent *event) {
    if (event->type() == QEvent::ToolTip && toolTip().isEmpty() && isCut()) {
        showToolTip(*static_cast<QHelpEvent *>(event), text(), this, rect());
        return true;
    }
    return QLabel::event(event);
}

void TextLabel::paintEvent(QPaintEvent *) {
    const TextStyle style = wanted.style();
    const QRectF box = contentsRect();
    const QStringList &lines = linesFor(int(box.width()));
    const double line = lineHeight(), free = box.height() - line * double(lines.size());
    double y = box.top() + (wanted.alignment & Qt::AlignTop ? 0 : wanted.alignment & Qt::AlignBottom ? free : free / 2);
    const int alignment = int(wanted.alignment & Qt::AlignHorizontal_Mask | Qt::AlignVCenter);
    QPainter painter(this);
    const bool isGiven = testAttribute(Qt::WA_SetLayoutDirection);
    painter.setLayoutDirection(isGiven ? layoutDirection() : Qt::LayoutDirectionAuto); // each text has its own
    QFont font = style.font();
    font.setStrikeOut(wanted.struckOut);
    painter.setFont(font);
    painter.setPen(isEnabled() ? style.color : AppColors::disabledText());
    for (const QString &text : lines) {
        painter.drawText(QRectF(box.left(), y, box.width(), line), alignment | Qt::TextDontClip | Qt::TextSingleLine,
                         text);
        y += line;
    }
}

void TextLabel::changeEvent(QEvent *event) {
    if (event->type() == QEvent::FontChange || event->type() == QEvent::StyleChange) {
        measures = {};
        updateGeometry();
    }
    QLabel::changeEvent(event);
}

#include "moc_text_label.cpp"
