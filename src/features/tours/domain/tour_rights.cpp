#include "features/tours/domain/tour_rights.h"

namespace {

// Who decides about a tab, the most particular first.
struct TabRight {
    TourTab tab;
    std::optional<bool> GuestRights<std::optional<bool>>::*onTour;
    QStringView ofAccount[2]; // keys of both spellings that the web service sends
    bool AppSettings::*otherwise;
};

constexpr TabRight tabRights[] = {
    {TourTab::Plan, &GuestTourPermissions::allowPlan, {u"allowPlan", u"allow_plan"}, &AppSettings::allowPlan},
    {TourTab::Promote,
     &GuestTourPermissions::allowPromote,
     {u"allowPromote", u"allow_promote"},
     &AppSettings::allowPromote},
    {TourTab::Contracts,
     &GuestTourPermissions::allowContracts,
     {u"allowContracts", u"allow_contracts"},
     &AppSettings::allowGuestContracts},
    {TourTab::Invoices,
     &GuestTourPermissions::allowFinancials,
     {u"allowFinancials", u"allow_financials"},
     &AppSettings::allowGuestFinancials},
};

} // namespace

QString nameOf(TourTab tab) { return namesOf(tab)[size_t(tab)]; }

ShownTabs visibleTabs(const std::optional<AppUser> &user, const QString &tourId,
                      const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId) || !settings)
        return {TourTab::Plan, TourTab::Promote, TourTab::Contracts, TourTab::Invoices};
    const GuestTourPermissions *onTour = settings->tourPermissions.find(tourId);
    const JsonObject ofAccount = user->mainAccount(mainAccountId).permissions;
    const bool onlyLooks = settings->isReadOnlyMode || (onTour && onTour->isReadOnly);

    const auto isAllowed = [&](const TabRight &right) {
        if (const auto said = onTour ? onTour->*right.onTour : std::nullopt) return *said;
        if (onlyLooks) return true;
        for (const QStringView key : right.ofAccount)
            if (const Json &flag = ofAccount[key]; !flag.isNull()) return AppUser::boolFromDynamic(flag, false);
        return (*settings).*right.otherwise;
    };
    ShownTabs tabs;
    for (const TabRight &right : tabRights)
        if (isAllowed(right)) tabs << right.tab;
    return tabs.isEmpty() ? ShownTabs{TourTab::Plan} : tabs;
}

int indexOfTab(const ShownTabs &tabs, TourTab tab) { return int(std::max<qsizetype>(0, tabs.indexOf(tab))); }

TourTab tabToOpen(const std::optional<AppUser> &user, const QString &tourId,
                  const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId) || !settings) return TourTab::Plan;
    const GuestTourPermissions *onTour = settings->tourPermissions.find(tourId);
    for (const TabRight &right : tabRights)
        if ((onTour ? onTour->*right.onTour : std::nullopt).value_or((*settings).*right.otherwise)) return right.tab;
    return TourTab::Plan;
}

bool mayCreate(Creation what, const std::optional<AppUser> &user, const ShownAccount &shown) {
    if (!user || !shown.isMainAccount) return user.has_value();
    const bool isTour = what == Creation::Tour;
    for (const MainAccount &account : user->mainAccounts)
        if (account.id == shown.mainAccountId)
            return AppUser::boolFromDynamic(
                account.permissions[isTour ? u"allow_tour_creation" : u"allow_artist_creation"], false);
    return isTour ? user->allowTourCreation : user->allowArtistCreation;
}

QStringList describeRights(const AppUser &user, const QString &tourId, const ShownTabs &tabs,
                           const std::optional<AppSettings> &settings) {
    const bool isGuest = isGuestForTour(user, tourId);
    const auto word = [](bool flag) { return Json(flag).text(); };
    const auto setting = [&](bool AppSettings::*flag) { return settings ? word((*settings).*flag) : QString("null"); };
    QStringList lines{
        "User ID: " + user.id,
        "User Roles: " + Json(user.roles).text(),
        "Is Guest Role: " + word(user.isGuest()),
        "Is Guest For Active Tour: " + word(isGuest),
        "Assigned Tours: " + Json(user.assignedTours).text(),
        "Settings: allowPlan=" + setting(&AppSettings::allowPlan) + ", allowPromote=" +
            setting(&AppSettings::allowPromote) + ", allowContracts=" + setting(&AppSettings::allowGuestContracts) +
            ", allowFinancials=" + setting(&AppSettings::allowGuestFinancials) +
            ", isReadOnlyMode=" + setting(&AppSettings::isReadOnlyMode),
    };
    if (!isGuest) return lines;
    QStringList names;
    for (const TourTab tab : tabs) names << nameOf(tab);
    return lines << "Guest tabs: " + Json(names).text() + " (allowPromote=" + word(tabs.contains(TourTab::Promote)) +
                        ", allowPlan=" + word(tabs.contains(TourTab::Plan)) + ")";
}
