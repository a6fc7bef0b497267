#pragma once
// What comes next on a tour: its coming days in order, with runs of equal days as one entry. Days off are no entries.
#include "core/utils/date_format.h"
#include "features/tours/domain/itinerary_days.h"

struct GroupedActivity {
    QString activity;
    int count = 1;
    Shared<ItineraryItem> firstItem, lastItem; // the same of a single day
    bool operator==(const GroupedActivity &) const = default;
};

struct PlanningOverviewData {
    QList<GroupedActivity> groupedActivities;
    int unconfirmedUpcomingShows = 0;
    bool hasShows = false; // past ones count, too

    static PlanningOverviewData fromItinerary(ItineraryDays days, QDate today);
    int nextShow() const; // among the entries; the first entry when no show comes
    bool operator==(const PlanningOverviewData &) const = default;
};

// How the overview tells one entry; none when nothing comes any more.
struct OverviewTexts {
    QString label, title, subtitle;
    std::optional<bool> isConfirmed; // of a show
    bool operator==(const OverviewTexts &) const = default;
};
OverviewTexts overviewTexts(const GroupedActivity *entry, const DateFormat &format);
QString confirmationsNeeded(int shows); // empty for none
