#pragma once
// A clock that stands still until a test moves it: clock->advance(5min). Put it in place with
// scope.provide(clockProvider, clock).
#include "core/async/clock.h"

#include <functional>
#include <map>

class FakeClock : public Clock {
public:
    explicit FakeClock(DateTime start = DateTime(QDate(2026, 3, 1), QTime(12, 0))) : moment(start.instant()) {}
    Instant instant() const override { return moment; }
    Task<> delay(std::chrono::milliseconds time) override;

    // Delays that end in this time end one after the other, those that begin meanwhile included.
    void advance(std::chrono::milliseconds time);
    // Turns the event loop until the condition holds. Work goes on without its pauses; what comes once in a while, and
    // not within a second, doesn't come more often than it would.
    [[nodiscard]] bool skipPausesUntil(const std::function<bool()> &condition);
    qsizetype waiting() const { return qsizetype(delays.size()); }

private:
    Instant moment;
    std::multimap<Instant, Answer<void>> delays; // by when they end
};
