#include "features/workspace/presentation/dashboard_banner.h"

#include "core/widgets/text_label.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

TEST(DashboardBanner, CutsNoLabelOfItsFigures) {
    DashboardBanner banner;
    banner.show("Good morning", {.tours = 12, .upcoming = 3, .shows = 148, .savedVenues = 2600});
    banner.setVisible(true);
    for (int width = 500; width <= 760; width += 10) {
        banner.resize(width, 300);
        runPending();
        for (const auto *label : banner.findChildren<TextLabel *>())
            if (label->look().maxLines == 1)
                EXPECT_GE(label->width(), label->sizeHint().width()) << label->text().toStdString() << " at " << width;
    }
}

} // namespace
