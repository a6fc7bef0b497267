#pragma once
// The capacity classes by which venues are chosen. Stored and shown are their labels; both bounds belong to a class.
#include <QString>

#include <array>
#include <optional>

struct VenueSize {
    const char *label;
    int minCapacity;
    int maxCapacity;

    static std::optional<VenueSize> fromLabel(const QString &label);
};

inline constexpr std::array venueSizes{
    VenueSize{"Micro (0-100)", 0, 100},
    VenueSize{"Mini (101-300)", 101, 300},
    VenueSize{"Small (301-500)", 301, 500},
    VenueSize{"Medium (Club) (501-1,000)", 501, 1000},
    VenueSize{"Medium (Theatre) (1,001-2,500)", 1001, 2500},
    VenueSize{"Large (2,501-5,000)", 2501, 5000},
    VenueSize{"Arena (5,001-15,000)", 5001, 15000},
    VenueSize{"Stadium (15,001+)", 15001, 1'000'000},
};
