#include "core/theme/text_width.h"

#include <QFontMetricsF>
#include <QHash>

namespace {

constexpr qsizetype longestKept = 60, mostKept = 5000;
constexpr qsizetype longestShown = 100'000;

} // namespace

QString shownPart(const QString &text) { return text.size() > longestShown ? text.left(longestShown) + u'…' : text; }

double textWidth(const QString &text, const TextStyle &style) {
    const auto measure = [&] { return QFontMetricsF(style.font()).horizontalAdvance(shownPart(text)); };
    if (text.size() > longestKept) return measure();
    using Look = std::tuple<double, int, double, bool, double>;
    static thread_local std::map<Look, QHash<QString, double>> known;
    QHash<QString, double> &widths = known[{style.size, style.weight, style.letterSpacing, style.italic, textScale()}];
    if (const auto width = widths.constFind(text); width != widths.cend()) return *width;
    if (widths.size() >= mostKept) widths.clear();
    return *widths.insert(text, measure());
}
