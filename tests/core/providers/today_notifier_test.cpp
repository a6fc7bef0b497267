#include "core/providers/today_notifier.h"

#include "support/fake_clock.h"
#include "support/time_zone.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

struct Screen {
    Screen(QDate date, QTime time) : clock(std::make_shared<FakeClock>(DateTime(date, time))) {
        scope.provide(clockProvider, clock);
        scope.listen(todayProvider, &context, [this](QDate, QDate is) { days << is; });
    }
    const std::shared_ptr<FakeClock> clock;
    Scope scope;
    QObject context;
    QList<QDate> days; // as they came
};

TEST(Today, ChangesAtMidnightAlsoWhenTheClocksChange) {
    const TimeZone zone("Europe/Berlin");
    const std::pair<QDate, std::chrono::hours> nights[] = {
        {QDate(2026, 3, 28), 23h}, {QDate(2026, 7, 1), 24h}, {QDate(2026, 10, 24), 25h}};
    for (const auto &[date, lengthOfNext] : nights) {
        Screen screen(date, QTime(23, 58, 30));
        screen.clock->advance(90s - 1ms);
        EXPECT_EQ(screen.days, QList<QDate>());
        screen.clock->advance(1ms);
        EXPECT_EQ(screen.days, QList{date.addDays(1)});
        screen.clock->advance(lengthOfNext - 1ms);
        EXPECT_EQ(screen.days.size(), 1);
        screen.clock->advance(1ms);
        EXPECT_EQ(screen.days, (QList{date.addDays(1), date.addDays(2)}));
    }
}

TEST(Today, FollowsTheUserToAnotherZone) {
    const TimeZone zone("Europe/Berlin");
    Screen screen(QDate(2026, 7, 1), QTime(4, 0));
    zone.change("America/New_York");
    screen.clock->advance(1min);
    zone.change("Pacific/Auckland");
    screen.clock->advance(1min);
    EXPECT_EQ(screen.days, (QList{QDate(2026, 6, 30), QDate(2026, 7, 1)}));
}

} // namespace
