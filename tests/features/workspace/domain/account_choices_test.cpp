#include "features/workspace/domain/account_choices.h"

#include <gtest/gtest.h>

TEST(AccountChoices, OfferTheOwnAccountAndThoseWithSomethingToDo) {
    AppUser user;
    user.displayName = "Noa";
    user.email = "noa@band.example";
    const JsonObject mayCreate{{"allow_tour_creation", true}};
    user.mainAccounts = {{.id = "1", .displayName = "Mara", .email = "mara@band.example", .permissions = mayCreate},
                         {.id = "2", .displayName = "Idle"},
                         {.id = "3", .permissions = mayCreate}};
    const QList<AccountChoice> expected{{{}, "Noa (Main Account)", "noa@band.example", false},
                                        {"1", "Mara", "mara@band.example", true},
                                        {"3", "Unknown Account", "", false}};
    EXPECT_EQ(accountChoices(user, {true, "1"}), expected);

    user.displayName.clear();
    const auto own = accountChoices(user, {false, "1"});
    EXPECT_EQ(own[0].title, "Main Account");
    EXPECT_TRUE(own[0].isCurrent);
    EXPECT_FALSE(own[1].isCurrent);
}
