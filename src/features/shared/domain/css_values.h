#pragma once
// The few values of style attributes that the template editor reads and writes.
#include <QHash>
#include <QString>

#include <optional>

using Styles = QHash<QString, QString>; // "font-weight" -> "bold"
Styles readStyles(const QString &css);

// "#RRGGBB" or "#AARRGGBB". HTML puts the opacity last: "rgba(255, 0, 0, 0.5)", "#FF000080".
QString colorFromCss(const QString &css); // empty when there is no colour to see
QString colorToCss(const QString &color);

std::optional<double> emFromCss(const QString &css); // a length; a page's own text is 16 pixels high
