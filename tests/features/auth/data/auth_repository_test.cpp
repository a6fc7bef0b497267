#include "features/auth/data/auth_repository.h"

#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/locked_key_store.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

namespace {

AppUser guest() {
    AppUser user;
    user.id = "9";
    user.token = "token-1";
    user.email = "jonas@weber-crew.example";
    user.displayName = "Jonas Weber";
    user.roles = {"velquarin_guest", "subscriber"};
    user.allowPlan = user.allowContracts = true;
    user.isReadOnly = true;
    user.assignedTours = {"tour_1", "tour_2"};
    user.mainAccounts = {{.id = "7",
                          .displayName = "Mara",
                          .email = "mara@band.example",
                          .permissions = {{"allow_plan", true}},
                          .tours = {"tour_1"}}};
    return user;
}

class AuthRepositoryTest : public testing::Test {
protected:
    const std::shared_ptr<FakeKeyValueStore> preferences = std::make_shared<FakeKeyValueStore>();
    const std::shared_ptr<FakeSecretStore> secrets = std::make_shared<FakeSecretStore>();
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    std::unique_ptr<AuthRepository> repository = restarted();

    std::unique_ptr<AuthRepository> restarted() const {
        return std::make_unique<AuthRepository>(preferences, secrets, clock);
    }
    std::optional<AppUser> storedUser() const { return resultOf(restarted()->getUser()); }
};

TEST_F(AuthRepositoryTest, ASessionIsThereAfterARestart) {
    resultOf(repository->saveUser(guest()));
    resultOf(repository->saveRefreshToken("refresh-1"));
    EXPECT_EQ(storedUser(), guest());
    EXPECT_EQ(resultOf(restarted()->getRefreshToken()), "refresh-1");
    EXPECT_TRUE(resultOf(repository->canKeepSession()));
    for (const QString &key : preferences->keys()) EXPECT_FALSE(preferences->value(key).text().contains("-1")) << key;

    resultOf(repository->deleteUser());
    EXPECT_EQ(storedUser(), std::nullopt);
    EXPECT_EQ(resultOf(restarted()->getLoginTimestamp()), std::nullopt);
    EXPECT_TRUE(preferences->keys().isEmpty());
    EXPECT_TRUE(secrets->secrets.isEmpty());
}

TEST_F(AuthRepositoryTest, TheSignInTimeStaysUntilAnotherUserSignsIn) {
    const DateTime first = clock->now();
    resultOf(repository->saveUser(guest()));
    resultOf(repository->saveRefreshToken("refresh-1"));
    clock->advance(std::chrono::hours(24));
    resultOf(repository->saveUser(guest()));
    EXPECT_EQ(resultOf(repository->getLoginTimestamp()), first);

    AppUser other = guest();
    other.id = "7";
    resultOf(repository->saveUser(other));
    EXPECT_EQ(resultOf(repository->getLoginTimestamp()), clock->now());
    EXPECT_EQ(resultOf(repository->getRefreshToken()), "") << "it is the other user's";

    (void)preferences->set("loginTimestamp", "yesterday");
    EXPECT_EQ(resultOf(repository->getLoginTimestamp()), std::nullopt);
}

TEST_F(AuthRepositoryTest, ReadsWhatOlderVersionsLeft) {
    const JsonObject left{{"authToken", "old-token"}, {"refreshToken", "old-refresh"}, {"userId", "9"},
                          {"userEmail", ""},          {"userDisplayName", ""},         {"userRoles", "a,,b"},
                          {"allowPromote", "false"},  {"allowFinancials", "false"}};
    for (const auto &[key, value] : left) (void)preferences->set(key, value);

    const auto user = storedUser();
    ASSERT_TRUE(user);
    EXPECT_EQ(user->token, "old-token");
    EXPECT_EQ(user->roles, QStringList({"a", "b"}));
    EXPECT_TRUE(user->allowPlan) << "what is missing is granted";
    EXPECT_FALSE(user->allowPromote || user->allowFinancials || user->isReadOnly);
    EXPECT_EQ(resultOf(repository->getRefreshToken()), "old-refresh");
    for (const char *token : {"authToken", "refreshToken"}) {
        EXPECT_FALSE(preferences->contains(token)) << "in clear text";
        EXPECT_TRUE(secrets->secrets.contains(token));
    }
    resultOf(repository->saveUser(guest()));
    EXPECT_FALSE(preferences->contains("allowPromote")) << "it would win over the new one";
    EXPECT_EQ(storedUser(), guest());
}

TEST_F(AuthRepositoryTest, TokensInClearTextStayUntilTheKeyStoreTakesThem) {
    (void)preferences->set("refreshToken", "old-refresh");
    secrets->failure = "locked";
    EXPECT_EQ(resultOf(repository->getRefreshToken()), "old-refresh");
    EXPECT_TRUE(preferences->contains("refreshToken"));
}

TEST_F(AuthRepositoryTest, SettingsUnderTheSameKeysAreLeftAlone) {
    (void)preferences->set("allowPlan", false);
    resultOf(repository->saveUser(guest()));
    EXPECT_EQ(preferences->value("allowPlan"), Json(false));
    EXPECT_TRUE(storedUser()->allowPlan);
    resultOf(repository->deleteUser());
    EXPECT_EQ(preferences->value("allowPlan"), Json(false));
}

TEST_F(AuthRepositoryTest, WithoutAKeyStoreTheSessionLastsForThisRun) {
    secrets->failure = "no key store";
    resultOf(repository->saveUser(guest()));
    resultOf(repository->saveRefreshToken("refresh-1"));
    EXPECT_EQ(resultOf(repository->getUser()), guest());
    EXPECT_EQ(resultOf(repository->getRefreshToken()), "refresh-1");
    EXPECT_FALSE(resultOf(repository->canKeepSession()));
    EXPECT_EQ(storedUser(), std::nullopt);
}

TEST_F(AuthRepositoryTest, OnlyASessionThatIsInTheLockedKeyStoreIsToldOf) {
    std::unique_ptr<AuthRepository> next;
    const auto isLocked = [&](std::shared_ptr<SecretStore> store) {
        next = std::make_unique<AuthRepository>(preferences, std::move(store), clock);
        EXPECT_EQ(resultOf(next->getUser()), std::nullopt);
        return next->isSessionLocked();
    };
    const auto locked = [this] { return std::make_shared<LockedKeyStore>(*secrets); };
    EXPECT_FALSE(isLocked(locked())) << "nobody has signed in";
    resultOf(repository->saveUser(guest()));
    EXPECT_TRUE(isLocked(locked()));
    resultOf(next->saveUser(guest()));
    resultOf(next->deleteUser());
    EXPECT_FALSE(next->isSessionLocked()) << "he has signed in without it, and out";
    resultOf(repository->saveUser(guest()));
    const auto failing = std::make_shared<FakeSecretStore>(*secrets);
    failing->failure = "no key store";
    EXPECT_FALSE(isLocked(failing));
    EXPECT_FALSE(isLocked(std::make_shared<LockedKeyStore>(FakeSecretStore()))) << "it didn't take the session";

    secrets->failure = "locked";
    resultOf(repository->deleteUser());
    secrets->failure.clear();
    EXPECT_FALSE(isLocked(locked())) << "it is over";
}

TEST_F(AuthRepositoryTest, WhoDeclinesToOpenAKeyStoreIsAskedOnceForEachSignIn) {
    resultOf(repository->saveUser(guest()));
    for (const FakeSecretStore &before : {FakeSecretStore(), *secrets}) {
        const auto asking = std::make_shared<LockedKeyStore>(before);
        AuthRepository repository(preferences, asking, clock);
        resultOf(repository.saveUser(guest()));
        resultOf(repository.saveToken("token-2"));
        resultOf(repository.saveRefreshToken("refresh-2"));
        resultOf(repository.updateUser(guest()));
        EXPECT_EQ(asking->questions, 1);

        asking->isLocked = false;
        resultOf(repository.deleteUser());
        resultOf(repository.saveUser(guest()));
        EXPECT_TRUE(resultOf(repository.canKeepSession()));
    }
}

TEST_F(AuthRepositoryTest, ASignOutCountsAlsoWhenTheKeyStoreRefusesIt) {
    resultOf(repository->saveUser(guest()));
    resultOf(repository->saveRefreshToken("refresh-1"));
    secrets->failure = "locked";
    resultOf(repository->deleteUser());
    secrets->failure.clear();
    EXPECT_EQ(storedUser(), std::nullopt);
    EXPECT_EQ(resultOf(restarted()->getRefreshToken()), "");

    repository = restarted();
    resultOf(repository->saveUser(guest()));
    EXPECT_EQ(storedUser(), guest());
    EXPECT_EQ(resultOf(repository->getRefreshToken()), "") << "that of the session before";

    secrets->failure = "locked";
    resultOf(repository->deleteUser());
    secrets->failure.clear();
    EXPECT_TRUE(resultOf(restarted()->canKeepSession())) << "the key store is there again";
    EXPECT_TRUE(secrets->secrets.isEmpty());
}

TEST_F(AuthRepositoryTest, WhatComesAfterTheSignOutIsDropped) {
    resultOf(repository->saveUser(guest()));
    const auto signOut = repository->deleteUser();
    const auto token = repository->saveToken("late"), refresh = repository->saveRefreshToken("late");
    const auto user = repository->updateUser(guest());
    for (const auto &task : {signOut, token, refresh, user}) resultOf(task);
    EXPECT_TRUE(secrets->secrets.isEmpty());
    EXPECT_TRUE(preferences->keys().isEmpty());
}

TEST_F(AuthRepositoryTest, ASignInAfterALostSessionBeginsANewOne) {
    resultOf(repository->saveUser(guest()));
    secrets->secrets.clear(); // with the tokens
    clock->advance(std::chrono::hours(24 * 29));
    repository = restarted();
    ASSERT_EQ(resultOf(repository->getUser()), std::nullopt);
    resultOf(repository->saveUser(guest()));
    EXPECT_EQ(resultOf(repository->getLoginTimestamp()), clock->now());
}

} // namespace
