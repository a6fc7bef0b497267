#include "features/mail/widgets/booking_best_practices.h"

#include "support/dialog_fixture.h"

namespace {

using BookingBestPracticesTest = DialogFixture;

TEST_F(BookingBestPracticesTest, AreReadAndClosed) {
    showBookingBestPractices(&window);
    runPending();
    EXPECT_TRUE(says("Keep the bio short—save the deep history for your EPK."));
    screenshot("booking-best-practices", window, dialogSizes);
    press("Got it");
    EXPECT_FALSE(button("Got it"));
}

} // namespace
