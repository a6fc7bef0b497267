#include "features/tours/domain/tour_rights.h"

#include <gtest/gtest.h>

namespace {

constexpr auto everything = "Plan Promote Contracts Invoices";

QString tabNames(const ShownTabs &tabs) {
    QStringList names;
    for (const TourTab tab : tabs) names << nameOf(tab);
    return names.join(' ');
}

AppUser guestOf(const char *permissions) {
    AppUser guest;
    guest.assignedTours = {"tour"};
    guest.mainAccounts = {MainAccount{.id = "7", .permissions = Json::parse(permissions).value().map()},
                          MainAccount{.id = "8", .permissions = {{"allowPlan", true}}}};
    return guest;
}

// The settings allow guests contracts and invoices, but neither the plan nor promotion.
AppSettings settingsWith(std::optional<GuestTourPermissions> onTour) {
    AppSettings settings;
    settings.allowPlan = settings.allowPromote = false;
    if (onTour) settings.tourPermissions.set("tour", *onTour);
    return settings;
}

GuestTourPermissions onTour(std::optional<bool> plan, std::optional<bool> financials, bool isReadOnly = false) {
    GuestTourPermissions permissions;
    permissions.allowPlan = plan;
    permissions.allowFinancials = financials;
    permissions.isReadOnly = isReadOnly;
    return permissions;
}

TEST(TourRights, TheMostParticularRuleDecidesAboutATab) {
    const struct {
        const char *ofAccount;
        std::optional<GuestTourPermissions> onTour;
        const char *tabs;
    } cases[] = {
        {"{}", {}, "Contracts Invoices"},
        {R"({"allowPlan": true, "allow_promote": "1", "allowContracts": 0})", {}, "Plan Promote Invoices"},
        {R"({"allowPlan": null, "allow_plan": true})", {}, "Plan Contracts Invoices"},
        {R"({"allowPlan": true})", onTour(false, {}), "Contracts Invoices"},
        {R"({"allowFinancials": false})", onTour({}, true), "Contracts Invoices"},
        {R"({"allowContracts": false, "allowFinancials": false})", {}, "Plan"}, // nobody is left without a tab
        {"{}", onTour({}, {}, true), "Contracts Invoices"}, // who only looks sees no more than others
        {"{}", onTour({}, false, true), "Contracts"},
        {R"({"tour_permissions": {"tour": {"allow_contracts": false}}})", {}, "Invoices"}, // the settings came without
        {R"({"tour_permissions": {"tour": {"allow_contracts": false}}})", onTour(true, {}), "Plan Contracts Invoices"},
        {R"({"tour_permissions": "{\"tour\": \"{\\\"allow_contracts\\\": false}\"}"})", {}, "Invoices"},
        {R"({"tour_permissions": "{\"other\": {\"allow_contracts\": false}}"})", {}, "Contracts Invoices"},
        {R"({"tour_permissions": ""})", {}, "Contracts Invoices"},
    };
    for (const auto &[ofAccount, permissions, tabs] : cases)
        EXPECT_EQ(tabNames(visibleTabs(guestOf(ofAccount), "tour", "7", settingsWith(permissions))), tabs) << ofAccount;
}

TEST(TourRights, AGuestIsKeptFromTheListsBehindHisMissingTabs) {
    const AppUser guest = guestOf(R"({"allow_plan": true, "allow_contracts": true})");
    EXPECT_EQ(listsHiddenFrom(guest, Tour{.id = "tour", .ownerId = "7"}),
              QStringList({"invoices", "savedMedia", "savedPressReleases"}));
    EXPECT_EQ(listsHiddenFrom(guest, Tour{.id = "own tour"}), QStringList());
}

TEST(TourRights, OnlyGuestsAreLimited) {
    const AppUser guest = guestOf("{}");
    const AppSettings strict = settingsWith({});
    EXPECT_EQ(tabNames(visibleTabs(guest, "own tour", "7", strict)), everything);
    EXPECT_EQ(tabNames(visibleTabs(guest, "", "7", strict)), everything);
    EXPECT_EQ(tabNames(visibleTabs({}, "tour", {}, strict)), everything);
    EXPECT_EQ(tabNames(visibleTabs(guest, "tour", "7", {})), everything) << "nothing is known of his rights";
    EXPECT_EQ(tabNames(visibleTabs(guestOf(R"({"allow_contracts": true})"), "tour", "7", {})), "Contracts");

    AppSettings viewOnly = strict;
    viewOnly.isReadOnlyMode = true;
    EXPECT_EQ(tabNames(visibleTabs(guest, "tour", "7", viewOnly)), "Contracts Invoices");
    EXPECT_EQ(tabNames(visibleTabs(guest, "tour", {}, strict)), "Contracts Invoices"); // in nobody's workspace
}

TEST(TourRights, EachAccountSaysWhetherItsGuestOnlyLooks) {
    const struct {
        bool user; // of one of his accounts
        const char *ofAccount;
        bool isTheOnlyOne, onlyLooks;
    } cases[] = {
        {false, "{}", false, false},
        {true, "{}", false, true},
        {false, R"({"is_read_only": "1"})", false, true},
        {true, R"({"is_read_only": false})", false, false},
        {true, R"({"is_read_only": false})", true, true},
        {false, R"({"is_read_only": false, "tour_permissions": {"tour": {"is_read_only": true}}})", false, true},
    };
    for (const auto &[ofUser, ofAccount, isTheOnlyOne, onlyLooks] : cases) {
        AppUser guest = guestOf(ofAccount);
        guest.isReadOnly = ofUser;
        if (isTheOnlyOne) guest.mainAccounts.removeLast();
        EXPECT_EQ(mayOnlyLook(guest, "tour", "7", AppSettings()), onlyLooks) << ofUser << ofAccount;
        EXPECT_FALSE(mayOnlyLook(guest, "own tour", "7", AppSettings()));
    }
}

TEST(TourRights, ATabIsFoundAmongThoseShown) {
    const ShownTabs shown{TourTab::Promote, TourTab::Invoices};
    EXPECT_EQ(indexOfTab(shown, TourTab::Invoices), 1);
    EXPECT_EQ(indexOfTab(shown, TourTab::Plan), 0);
}

TEST(TourRights, WhatWasLostIsToldInItsLargestParts) {
    using enum TourTab;
    const TourRights all{.tabs = {Plan, Promote, Contracts, Invoices}};
    const auto lost = [&all](const ShownTabs &tabs, const ViewRights &views) {
        return partsLost(all, {.tabs = tabs, .views = views}).join(", ");
    };
    EXPECT_EQ(lost(all.tabs, {}), "");
    EXPECT_EQ(lost({Promote, Invoices}, {.managesVenues = false, .seesItinerary = false}), "the plan, the contracts");
    EXPECT_EQ(lost(all.tabs, {.managesVenues = false, .editsTemplates = false}), "the venues, the email templates");
    EXPECT_TRUE(partsLost({.tabs = {Plan}}, all).isEmpty());
}

TEST(TourRights, ATourOpensWhereTheGuestHasSomethingToDo) {
    const AppUser guest = guestOf("{}");
    EXPECT_EQ(tabToOpen(guest, "tour", settingsWith({})), TourTab::Contracts);
    EXPECT_EQ(tabToOpen(guest, "tour", settingsWith(onTour({}, {}, true))), TourTab::Contracts);
    EXPECT_EQ(tabToOpen(guest, "tour", settingsWith(onTour(true, {}))), TourTab::Plan);
    EXPECT_EQ(tabToOpen(guest, "own tour", settingsWith({})), TourTab::Plan);
}

} // namespace
