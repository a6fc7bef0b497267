#include "features/shared/widgets/dialog_size.h"

#include "core/theme/measures.h"

#include <algorithm>

QMargins dialogPadding(int windowWidth) {
    const int side = windowWidth >= wideWindow ? Space::xl : Space::l;
    return {side, side, side, side};
}

DialogLimits dialogLimits(QSize window, const DialogSizeWishes &wishes) {
    if (wishes.fullScreen) return {.inset = {}, .minimum = window, .maximum = window};
    const QMargins inset = wishes.insetPadding.value_or(dialogPadding(window.width()));
    const QSize room = window.shrunkBy(inset).expandedTo({0, 0});
    const int widest = std::clamp(std::min(wishes.maxWidth.value_or(700), room.width()), 0, 1000);
    const int highest = std::min(wishes.maxHeight.value_or(room.height()), room.height());
    const bool wide = window.width() >= wideWindow;
    return {.inset = inset,
            .minimum = {wide ? std::min(500, widest) : widest, std::clamp(wishes.minHeight.value_or(0), 0, highest)},
            .maximum = {widest, highest}};
}
