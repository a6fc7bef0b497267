#pragma once
// How a button looks. What is not given comes from the theme's setting for its kind:
//     new Button("Delete", {.kind = ButtonKind::filled, .background = &AppTheme::error,
//                           .foreground = QColor(Qt::white)})
#include "core/theme/icons.h"

#include <QSize>

#include <optional>

enum class ButtonKind { elevated, filled, outlined, text, icon, segmented };

struct ButtonLook {
    ButtonKind kind = ButtonKind::elevated;
    std::optional<AppIcon> icon;         // before the text
    std::optional<AppIcon> trailingIcon; // after it
    std::optional<ThemeColor> background;
    std::optional<ThemeColor> foreground;
    std::optional<ThemeColor> border;
    std::optional<QSize> padding; // at the sides, above and below
    std::optional<int> radius;
    std::optional<int> weight;
    std::optional<double> fontSize;
    std::optional<int> iconSize;
    std::optional<int> minimumHeight; // one of ButtonHeight; what stands in the button follows it
    Qt::Alignment alignment = Qt::AlignCenter;
    bool operator==(const ButtonLook &) const = default;
};

// The same with every question answered, for the theme in force.
struct ButtonStyle {
    QColor background, foreground, border;
    QColor hovered, pressed; // tints laid over the background
    QSize padding;
    double radius;
    TextStyle label;
    int iconSize;
    QSize minimumSize;
    Qt::Alignment alignment;
};
ButtonStyle styleOf(const ButtonLook &look, bool enabled = true);
