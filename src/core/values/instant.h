#pragma once
// A point in time, the same in every zone. What measures time, or waits for it, has one from its Clock.
#include <QtGlobal>

#include <chrono>
#include <compare>

class Instant {
public:
    Instant() = default; // when 1970 began in UTC
    static Instant now() {
        const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
        return fromMicroseconds(std::chrono::duration_cast<std::chrono::microseconds>(sinceEpoch).count());
    }
    static constexpr Instant fromMicroseconds(qint64 sinceEpoch) {
        Instant instant;
        instant.sinceEpoch = sinceEpoch;
        return instant;
    }
    static constexpr Instant fromMilliseconds(qint64 sinceEpoch) { return fromMicroseconds(sinceEpoch * 1000); }

    constexpr qint64 microseconds() const { return sinceEpoch; }
    constexpr qint64 milliseconds() const { return sinceEpoch / 1000 - (sinceEpoch % 1000 < 0 ? 1 : 0); }

    constexpr Instant operator+(std::chrono::microseconds time) const {
        return fromMicroseconds(sinceEpoch + time.count());
    }
    constexpr Instant operator-(std::chrono::microseconds time) const { return *this + -time; }
    constexpr std::chrono::microseconds operator-(const Instant &earlier) const {
        return std::chrono::microseconds(sinceEpoch - earlier.sinceEpoch);
    }
    constexpr auto operator<=>(const Instant &) const = default;

private:
    qint64 sinceEpoch = 0; // in microseconds
};
