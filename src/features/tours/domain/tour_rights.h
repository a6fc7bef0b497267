#pragma once
// Which parts of a tour a user sees, whether he may change them, and what he may create. User and settings are missing
// while they load; the settings are those of the account that is shown. Screens ask tourRightsProvider,
// canCreateTourProvider and canCreateArtistProvider.
#include "core/utils/read_only_utils.h"
#include "features/tours/domain/tour_listing.h"

enum class TourTab { Plan, Promote, Contracts, Invoices };
constexpr auto namesOf(TourTab) { return std::array{"Plan", "Promote", "Contracts", "Invoices"}; }
QString nameOf(TourTab tab);

using ShownTabs = QList<TourTab>; // never empty

// Lists of a tour that the web service may keep from a guest who doesn't see the tab behind which they lie.
inline const QMap<QString, TourTab> hideableLists{
    {"savedPressReleases", TourTab::Promote},
    {"savedMedia", TourTab::Promote},
    {"documents", TourTab::Contracts},
    {"invoices", TourTab::Invoices},
};

// mainAccountId: for which a guest works.
ShownTabs visibleTabs(const std::optional<AppUser> &user, const QString &tourId,
                      const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings);

// By isReadOnlyForTour(), and by what that account itself has granted.
bool mayOnlyLook(const std::optional<AppUser> &user, const QString &tourId, const std::optional<QString> &mainAccountId,
                 const std::optional<AppSettings> &settings);

// Of a tour, which the web service may keep from its guest.
QStringList listsHiddenFrom(const std::optional<AppUser> &user, const Tour &tour);

struct ViewRights { // within the tabs
    bool managesVenues = true, managesMedia = true, editsTemplates = true;
    bool seesItinerary = true; // on the plan tab, and wherever else it is shown
    bool operator==(const ViewRights &) const = default;
};
ViewRights viewRights(const std::optional<AppUser> &user, const QString &tourId,
                      const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings);

struct TourRights {
    ShownTabs tabs;
    ViewRights views;
    bool isReadOnly = false;
    int firstTab = 0; // where the tour opens, among the tabs
    bool operator==(const TourRights &) const = default;
};

// What a user may no longer see: "the plan", "the contracts". Empty when it isn't less than before.
QStringList partsLost(const TourRights &before, const TourRights &now);

int indexOfTab(const ShownTabs &tabs, TourTab tab); // the first one's when it isn't shown

// Where a guest has something to do: a tab that only his main account opens to him isn't the first.
TourTab tabToOpen(const std::optional<AppUser> &user, const QString &tourId,
                  const std::optional<AppSettings> &settings);

enum class Creation { Tour, Artist };
bool mayCreate(Creation what, const std::optional<AppUser> &user, const ShownAccount &shown);

// For the log.
QStringList describeRights(const AppUser &user, const QString &tourId, const ShownTabs &tabs,
                           const std::optional<AppSettings> &settings);

// In a narrow window: offline, only the first tab leads to others and can always be chosen.
constexpr bool mayChooseTab(int index, int selected, bool isOffline) {
    return !isOffline || index == 0 || index == selected || selected == 0;
}
