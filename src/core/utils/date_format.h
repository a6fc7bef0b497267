#pragma once
// Writes dates by a pattern such as "EEE, MMM d, yyyy" or "h:mm a", in English whatever the system's language is.
// Letters: y year, M month (MMM Sep, MMMM September), d day, E weekday (EEE Wed, EEEE Wednesday), H and h hour on the
// 24- and the 12-hour clock, m minute, s second, a AM or PM; a doubled letter pads with a zero; 'text' stands as it is.
#include "core/values/date_time.h"

class DateFormat {
public:
    DateFormat() = default;                      // Sep 3, 2025
    explicit DateFormat(const QString &pattern); // an empty one, as of a setting never made, is the default

    QString operator()(const DateTime &moment) const;
    DateFormat withTime() const { return DateFormat(pattern + ", h:mm a"); }

    bool operator==(const DateFormat &) const = default;

private:
    QString pattern = "MMM d, yyyy";
};
