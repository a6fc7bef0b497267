#include "features/itinerary/domain/tour_statistics.h"

#include "features/tours/domain/itinerary.h"

std::optional<TourStatistics> tourStatistics(const ItineraryDays &days) {
    if (days.size() < 2) return {};
    const auto shows = std::ranges::count_if(days, [](const auto &day) { return isShow(*day); });
    return TourStatistics{.shows = int(shows), .days = int(days.size())};
}

ItineraryDays daysIn(const ItineraryDays &days, Breakdown breakdown) {
    ItineraryDays marked = days;
    marked.removeIf([breakdown](const Shared<ItineraryItem> &day) {
        return breakdown == Breakdown::Shows ? !isShow(*day) : day->venueName.isEmpty() && day->locationName.isEmpty();
    });
    return marked;
}

DaysByDate daysByDate(const ItineraryDays &days) {
    DaysByDate byDate;
    for (const auto &day : days) byDate[day->date.date()] << day;
    return byDate;
}

QList<QDate> monthsOf(const DaysByDate &days) {
    constexpr int longestGap = 24; // a date with a mistyped year must not bring thousands of empty months
    QList<QDate> months;
    for (const QDate date : days.keys()) {
        const QDate month(date.year(), date.month(), 1);
        if (!months.isEmpty() && month <= months.last().addMonths(longestGap))
            while (months.last().addMonths(1) < month) months << months.last().addMonths(1);
        if (months.isEmpty() || months.last() != month) months << month;
    }
    return months;
}

QString markLabel(const ItineraryItem &day) {
    if (!day.venueName.isEmpty()) return day.venueName;
    return day.locationName.isEmpty() ? day.activity : day.locationName;
}
