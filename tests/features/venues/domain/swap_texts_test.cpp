#include "features/venues/domain/swap_texts.h"

#include <gtest/gtest.h>

TEST(SwapTexts, TellWhatIsBeingDone) {
    const std::pair<const char *, const char *> cases[]{
        {"Checking availability for Contact Hall...", "Checking availability…"},
        {"Finding booking contacts...", "Finding contact details…"},
        {"Fetching coordinates for map...", "Fetching location…"},
        {"Generating show summary...", "Generating show summary…"},
        {"Show updated successfully.", "Saving changes…"},
        {"", "Swapping venue…"}};
    for (const auto &[status, label] : cases) EXPECT_EQ(friendlyStatus(status), QString::fromUtf8(label));
}
