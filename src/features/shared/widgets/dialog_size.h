#pragma once
// How large a dialog may be in a window.
#include <QMargins>
#include <QSize>

#include <optional>

struct DialogSizeWishes {
    std::optional<int> maxWidth;  // 700 when absent, never more than 1000
    std::optional<int> maxHeight; // the available height when absent
    std::optional<int> minHeight;
    std::optional<QMargins> insetPadding; // to the window's edges: 24 in a wide window, else 16
    bool fullScreen = false;
};

struct DialogLimits {
    QMargins inset;
    QSize minimum, maximum;
    bool operator==(const DialogLimits &) const = default;
};

DialogLimits dialogLimits(QSize window, const DialogSizeWishes &wishes);
QMargins dialogPadding(int windowWidth); // around the content, and to the window's edges
