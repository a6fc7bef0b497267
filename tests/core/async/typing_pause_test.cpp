#include "core/async/typing_pause.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

TEST(TypingPause, StoresAfterAPauseAndAlsoWhenThereIsNone) {
    const auto clock = std::make_shared<FakeClock>();
    int typed = 0, stored = 0;
    TypingPause pause(clock, [&] { stored = typed; });
    const auto type = [&] {
        ++typed;
        pause.typed();
    };
    for (int i = 0; i < 100; ++i, clock->advance(100ms)) {
        type();
        EXPECT_LE(typed - stored, 20) << "a crash takes two seconds of it";
    }
    clock->advance(400ms);
    EXPECT_EQ(stored, typed);

    type();
    pause.forget();
    clock->advance(2s);
    EXPECT_EQ(stored, typed - 1);
}
