#include "features/shared/domain/css_values.h"

#include <QColor>
#include <QRegularExpression>

Styles readStyles(const QString &css) {
    Styles styles;
    for (const QString &rule : css.split(';', Qt::SkipEmptyParts))
        styles.insert(rule.section(':', 0, 0).trimmed().toLower(), rule.section(':', 1).trimmed());
    return styles;
}

QString colorFromCss(const QString &css) {
    static const QRegularExpression function(
        "^rgba?\\(\\s*(\\d+)[\\s,]+(\\d+)[\\s,]+(\\d+)(?:[\\s,/]+([\\d.]+)(%?))?\\s*\\)$");
    QColor color(css);
    if (css.startsWith('#') && css.size() == 7 && color.isValid()) return css;
    if (css.startsWith('#') && css.size() == 9) color = QColor('#' + css.right(2) + css.mid(1, 6));
    if (const auto match = function.match(css); match.hasMatch()) {
        color = QColor(match.captured(1).toInt(), match.captured(2).toInt(), match.captured(3).toInt());
        const double opacity = match.captured(4).toDouble() / (match.captured(5).isEmpty() ? 1 : 100);
        if (match.hasCaptured(4)) color.setAlphaF(float(std::min(1.0, opacity)));
    }
    if (!color.isValid() || color.alpha() == 0) return {};
    return color.name(color.alpha() == 255 ? QColor::HexRgb : QColor::HexArgb).toUpper();
}

QString colorToCss(const QString &color) {
    if (color.size() != 9) return color;
    const QColor parts(color);
    return QStringLiteral("rgba(%1, %2, %3, %4)")
        .arg(QString::number(parts.red()), QString::number(parts.green()), QString::number(parts.blue()),
             QString::number(parts.alphaF(), 'g', 3));
}

std::optional<double> emFromCss(const QString &css) {
    static const QRegularExpression length("^(-?[\\d.]+)\\s*(em|rem|%|px|pt|in|cm|)$");
    static const QHash<QString, double> units{{"em", 1},        {"rem", 1}, {"%", 0.01},  {"px", 1 / 16.0},
                                              {"pt", 1 / 12.0}, {"in", 6},  {"cm", 2.36}, {"", 0}};
    const auto match = length.match(css.toLower());
    if (!match.hasMatch()) return {};
    return match.captured(1).toDouble() * units[match.captured(2)];
}
