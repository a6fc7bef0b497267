#include "features/tours/domain/tour_rights.h"

namespace {

// Who decides about a tab, the most particular first.
struct TabRight {
    WorkspaceTab tab;
    std::optional<bool> GuestRights<std::optional<bool>>::*onTour;
    QStringView ofAccount[2]; // keys of both spellings that the web service sends
    bool AppSettings::*otherwise;
};

constexpr TabRight tabRights[] = {
    {WorkspaceTab::Plan, &GuestTourPermissions::allowPlan, {u"allowPlan", u"allow_plan"}, &AppSettings::allowPlan},
    {WorkspaceTab::Promote,
     &GuestTourPermissions::allowPromote,
     {u"allowPromote", u"allow_promote"},
     &AppSettings::allowPromote},
    {WorkspaceTab::Contracts,
     &GuestTourPermissions::allowContracts,
     {u"allowContracts", u"allow_contracts"},
     &AppSettings::allowGuestContracts},
    {WorkspaceTab::Invoices,
     &GuestTourPermissions::allowFinancials,
     {u"allowFinancials", u"allow_financials"},
     &AppSettings::allowGuestFinancials},
};

} // namespace

QString nameOf(WorkspaceTab tab) { return namesOf(tab)[size_t(tab)]; }

WorkspaceTabs visibleTabs(const std::optional<AppUser> &user, const QString &tourId,
                          const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId) || !settings)
        return {WorkspaceTab::Plan, WorkspaceTab::Promote, WorkspaceTab::Contracts, WorkspaceTab::Invoices};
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
    WorkspaceTabs tabs;
    for (const TabRight &right : tabRights)
        if (isAllowed(right)) tabs << right.tab;
    return tabs.isEmpty() ? WorkspaceTabs{WorkspaceTab::Plan} : tabs;
}

int indexOfTab(const WorkspaceTabs &tabs, WorkspaceTab tab) { return int(std::max<qsizetype>(0, tabs.indexOf(tab))); }

WorkspaceTab tabToOpen(const std::optional<AppUser> &user, const QString &tourId,
                       const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId) || !settings) return WorkspaceTab::Plan;
    const GuestTourPermissions *onTour = settings->tourPermissions.find(tourId);
    for (const TabRight &right : tabRights)
        if ((onTour ? onTour->*right.onTour : std::nullopt).value_or((*settings).*right.otherwise)) return right.tab;
    return WorkspaceTab::Plan;
}

bool mayCreate(Creation what, const std::optional<AppUser> &user, const Workspace &workspace) {
    if (!user || !workspace.isOfMainAccount) return user.has_value();
    const bool isTour = what == Creation::Tour;
    for (const MainAccount &account : user->mainAccounts)
        if (account.id == workspace.mainAccountId)
            return AppUser::boolFromDynamic(
                account.permissions[isTour ? u"allow_tour_creation" : u"allow_artist_creation"], false);
    return isTour ? user->allowTourCreation : user->allowArtistCreation;
}

QStringList describeRights(const AppUser &user, const QString &tourId, const WorkspaceTabs &tabs,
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
    for (const WorkspaceTab tab : tabs) names << nameOf(tab);
    return lines << "Guest tabs: " + Json(names).text() +
                        " (allowPromote=" + word(tabs.contains(WorkspaceTab::Promote)) +
                        ", allowPlan=" + word(tabs.contains(WorkspaceTab::Plan)) + ")";
}
