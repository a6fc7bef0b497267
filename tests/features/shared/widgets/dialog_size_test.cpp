#include "features/shared/widgets/dialog_size.h"

#include <gtest/gtest.h>

namespace {

TEST(DialogSize, followsTheWindowAndTheWishes) {
    struct Case {
        const char *what;
        QSize window;
        DialogSizeWishes wishes;
        int inset;
        QSize minimum, maximum;
    };
    const QList<Case> cases{
        {"just narrow", {767, 900}, {.maxWidth = 400}, 16, {400, 0}, {400, 868}},
        {"just wide", {768, 900}, {}, 24, {500, 0}, {700, 852}},
        {"wide with a small wish", {1400, 900}, {.maxWidth = 400}, 24, {400, 0}, {400, 852}},
        {"never wider than 1000", {2000, 900}, {.maxWidth = 1200}, 24, {500, 0}, {1000, 852}},
        {"narrower than the wish", {400, 600}, {}, 16, {368, 0}, {368, 568}},
        {"height within limits", {1400, 900}, {.maxHeight = 300, .minHeight = 400}, 24, {500, 300}, {700, 300}},
        {"full screen", {1400, 900}, {.maxWidth = 400, .fullScreen = true}, 0, {1400, 900}, {1400, 900}},
        {"hardly a window", {20, 20}, {}, 16, {0, 0}, {0, 0}},
    };
    for (const Case &each : cases) {
        const DialogLimits limits = dialogLimits(each.window, each.wishes);
        EXPECT_EQ(limits, (DialogLimits{{each.inset, each.inset, each.inset, each.inset}, each.minimum, each.maximum}))
            << each.what;
    }
}

} // namespace
