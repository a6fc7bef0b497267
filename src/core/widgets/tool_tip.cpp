#include "core/widgets/tool_tip.h"

#include "core/theme/paint.h"
#include "core/theme/text_width.h"

#include <QAction>
#include <QHelpEvent>
#include <QToolTip>
#include <QWidget>

namespace {

constexpr int longestPlain = 60, mostLines = 10, mostLetters = 2000;
constexpr double widestLine = 480;

QString inLines(const QString &text) {
    if (text.size() <= longestPlain && !text.contains('\n')) return text;
    return breakLines(text.left(mostLetters), QToolTip::font(), widestLine * textScale(), mostLines).join('\n');
}

// Qt decides by itself whether a tool tip is rich text, and then loads the pictures that it names.
QString plain(const QString &text) {
    const QString lines = inLines(text);
    if (!Qt::mightBeRichText(lines)) return lines;
    return "<p style='white-space:pre'>" + lines.toHtmlEscaped().replace('\n', "<br>") + "</p>";
}

} // namespace

void setPlainToolTip(QWidget *widget, const QString &text) { widget->setToolTip(plain(text)); }

void setPlainToolTip(QAction *action, const QString &text) { action->setToolTip(plain(text)); }

void nameControl(QWidget *control, const QString &name) {
    setPlainToolTip(control, name);
    control->setAccessibleName(name);
}

void showToolTip(const QHelpEvent &event, const QString &text, QWidget *widget, const QRect &part) {
    QToolTip::showText(event.globalPos(), plain(text), widget, part);
}

void tellCutText(const QHelpEvent &event, const QString &text, const TextStyle &style, QWidget *widget,
                 const QRect &part) {
    if (textWidth(text, style) > part.width() + 0.5) showToolTip(event, text, widget, part);
}
