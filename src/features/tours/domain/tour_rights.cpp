#include "features/tours/domain/tour_rights.h"

#include "features/settings/domain/guest_settings.h"

namespace {

// Who decides about a part of a tour, the most particular first.
struct TourRight {
    std::optional<bool> GuestRights<std::optional<bool>>::*onTour;
    QStringView ofAccount[2]; // keys of both spellings that the web service sends
    bool AppSettings::*otherwise;
};
struct TabRight : TourRight {
    TourTab tab;
};

constexpr TabRight tabRights[] = {
    {{&GuestTourPermissions::allowPlan, {u"allowPlan", u"allow_plan"}, &AppSettings::allowPlan}, TourTab::Plan},
    {{&GuestTourPermissions::allowPromote, {u"allowPromote", u"allow_promote"}, &AppSettings::allowPromote},
     TourTab::Promote},
    {{&GuestTourPermissions::allowContracts,
      {u"allowContracts", u"allow_contracts"},
      &AppSettings::allowGuestContracts},
     TourTab::Contracts},
    {{&GuestTourPermissions::allowFinancials,
      {u"allowFinancials", u"allow_financials"},
      &AppSettings::allowGuestFinancials},
     TourTab::Invoices},
};

constexpr TourRight venueRight{&GuestTourPermissions::allowVenueManagement,
                               {u"allowVenueManagement", u"allow_venue_management"},
                               &AppSettings::allowVenueManagement};
constexpr TourRight mediaRight{&GuestTourPermissions::allowMediaManagement,
                               {u"allowMediaManagement", u"allow_media_management"},
                               &AppSettings::allowMediaManagement};
constexpr TourRight templateRight{&GuestTourPermissions::allowEmailTemplates,
                                  {u"allowEmailTemplates", u"allow_email_templates"},
                                  &AppSettings::allowEmailTemplates};
constexpr TourRight itineraryRight{&GuestTourPermissions::allowTourItinerary,
                                   {u"allowTourItinerary", u"allow_tour_itinerary"},
                                   &AppSettings::allowTourItinerary};

} // namespace

QString nameOf(TourTab tab) { return namesOf(tab)[size_t(tab)]; }

namespace {

// The settings may have come without them.
std::optional<GuestTourPermissions> permissionsOn(const QString &tourId, const MainAccount &account,
                                                  const AppSettings &settings) {
    if (const auto *known = settings.tourPermissions.find(tourId)) return *known;
    const Json &granted = account.permissions[u"tour_permissions"];
    const Json tours = granted.isText() ? Json::parse(granted.toString()).value_or(Json()) : granted;
    const auto entry = PermissionsByTour::read(JsonObject{{tourId, tours[tourId]}}); // there may be hundreds
    return entry && !entry->isEmpty() ? std::optional(entry->first().second) : std::nullopt;
}

// What a guest sees of one tour. Whether he may change it as well is another question.
class GuestView {
public:
    GuestView(const AppUser &user, const QString &tourId, const std::optional<QString> &mainAccountId,
              const std::optional<AppSettings> &known)
        : account(user.mainAccount(mainAccountId)),
          settings(known ? *known : asGuestOf(account, {})),
          onTour(permissionsOn(tourId, account, settings)) {}

    bool allows(const TourRight &right) const {
        if (const auto said = onTour ? (*onTour).*right.onTour : std::nullopt) return *said;
        for (const QStringView key : right.ofAccount)
            if (const Json &flag = account.permissions[key]; !flag.isNull())
                return AppUser::boolFromDynamic(flag, false);
        return settings.*right.otherwise;
    }

private:
    const MainAccount account;
    const AppSettings settings;
    const std::optional<GuestTourPermissions> onTour;
};

// The right of the user himself is that of one of his accounts.
bool onlyLooksIn(const MainAccount &account, const AppUser &user) {
    const bool hasOthers = user.mainAccounts.size() > 1;
    return AppUser::boolFromDynamic(account.permissions[u"is_read_only"], user.isReadOnly) ||
           (user.isReadOnly && !hasOthers);
}

} // namespace

ShownTabs visibleTabs(const std::optional<AppUser> &user, const QString &tourId,
                      const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings) {
    std::optional<GuestView> guest;
    if (isGuestForTour(user, tourId)) guest.emplace(*user, tourId, mainAccountId, settings);
    ShownTabs tabs;
    for (const TabRight &right : tabRights)
        if (!guest || guest->allows(right)) tabs << right.tab;
    return tabs.isEmpty() ? ShownTabs{TourTab::Plan} : tabs;
}

QStringList listsHiddenFrom(const std::optional<AppUser> &user, const Tour &tour) {
    const ShownTabs tabs = visibleTabs(user, tour.id, tour.ownerId, {});
    QStringList hidden;
    for (const auto &[list, tab] : hideableLists.asKeyValueRange())
        if (!tabs.contains(tab)) hidden << list;
    return hidden;
}

bool mayOnlyLook(const std::optional<AppUser> &user, const QString &tourId, const std::optional<QString> &mainAccountId,
                 const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId) || !settings) return isReadOnlyForTour(user, tourId, settings);
    const MainAccount account = user->mainAccount(mainAccountId);
    const auto onTour = permissionsOn(tourId, account, *settings);
    AppUser guest = *user;
    guest.isReadOnly = onlyLooksIn(account, *user) || (onTour && onTour->isReadOnly);
    return isReadOnlyForTour(guest, tourId, settings);
}

ViewRights viewRights(const std::optional<AppUser> &user, const QString &tourId,
                      const std::optional<QString> &mainAccountId, const std::optional<AppSettings> &settings) {
    if (!isGuestForTour(user, tourId)) return {};
    const GuestView guest(*user, tourId, mainAccountId, settings);
    return {.managesVenues = guest.allows(venueRight),
            .managesMedia = guest.allows(mediaRight),
            .editsTemplates = guest.allows(templateRight),
            .seesItinerary = guest.allows(itineraryRight) &&
                             visibleTabs(user, tourId, mainAccountId, settings).contains(TourTab::Plan)};
}

QStringList partsLost(const TourRights &before, const TourRights &now) {
    static const struct Part {
        const char *name;
        std::optional<TourTab> tab;        // none: it is in several
        bool ViewRights::*right = nullptr; // none: the whole tab
        bool isIn(const ShownTabs &tabs) const { return !tab || tabs.contains(*tab); }
        bool isSeen(const TourRights &rights) const { return isIn(rights.tabs) && (!right || rights.views.*right); }
    } parts[] = {
        {"the plan", TourTab::Plan},
        {"the itinerary", TourTab::Plan, &ViewRights::seesItinerary},
        {"the venues", TourTab::Plan, &ViewRights::managesVenues},
        {"the email templates", {}, &ViewRights::editsTemplates},
        {"the promotion", TourTab::Promote},
        {"the media outlets", TourTab::Promote, &ViewRights::managesMedia},
        {"the contracts", TourTab::Contracts},
        {"the invoices", TourTab::Invoices},
    };
    QStringList lost;
    for (const Part &part : parts)
        if (part.isSeen(before) && !part.isSeen(now) && (!part.right || part.isIn(now.tabs))) lost << part.name;
    return lost;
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
