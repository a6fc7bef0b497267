#include "features/auth/providers/account_providers.h"

#include "features/auth/providers/auth_state_notifier.h"

#include <gtest/gtest.h>

namespace {

TEST(AccountProviders, TellOnWhoseBehalfTheUserActs) {
    AppUser user;
    user.id = "9";
    user.mainUserId = "7";
    user.assignedTours = {"tour_of_7"};
    AppUser ownMaster = user;
    ownMaster.mainUserId = "";
    const struct {
        std::optional<AppUser> user;
        std::optional<QString> account;
        QString activeTour, actsFor;
    } cases[] = {
        {{}, "8", "tour_of_7", ""},        {user, {}, "", "9"},        {user, {}, "own tour", "9"},
        {user, {}, "tour_of_7", "7"},      {user, "8", "", "8"},       {user, "8", "tour_of_7", "8"},
        {ownMaster, {}, "tour_of_7", "9"}, {user, "", "own tour", ""},
    };
    for (const auto &[signedIn, account, activeTour, actsFor] : cases) {
        Scope scope;
        scope.provide(authStateProvider, AuthState::loaded(signedIn));
        enterAccount(scope, account);
        scope.write(activeTourIdProvider, activeTour);
        EXPECT_EQ(scope.read(targetUserIdProvider), actsFor) << account.value_or("own") << ' ' << activeTour;
    }
}

TEST(AccountProviders, EnteringAnAccountClosesTheTour) {
    Scope scope;
    QStringList heard; // "viewing/account"
    QObject listener;
    const auto hear = [&](auto &&...) {
        heard << QString::number(scope.read(viewingGuestToursProvider)) + '/' +
                     scope.read(selectedGuestMainAccountIdProvider).value_or("none");
    };
    scope.listen(viewingGuestToursProvider, &listener, hear);
    scope.listen(selectedGuestMainAccountIdProvider, &listener, hear);
    for (const std::optional<QString> &account : {std::optional<QString>("7"), {"8"}, {}}) {
        scope.write(activeTourIdProvider, "tour");
        scope.write(selectedTourIdProvider, "tour");
        enterAccount(scope, account);
        EXPECT_EQ(scope.read(activeTourIdProvider) + scope.read(selectedTourIdProvider), "");
    }
    EXPECT_EQ(heard, QStringList({"1/7", "1/7", "1/8", "0/none", "0/none"}));
}

} // namespace
