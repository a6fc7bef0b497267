#include "features/itinerary/providers/day_notices.h"

#include "core/services/notification_service.h"
#include "features/auth/providers/account_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/scope_fixture.h"

using namespace local_service;

namespace {

// A guest of two owners, who has tours of his own, too.
class DayNoticesTest : public ScopeFixture {
protected:
    void SetUp() override {
        signIn(guestEmail);
        start();
        north = access(ownerEmail).tours.first();
        south = access(secondOwnerEmail).tours.first();
        ASSERT_TRUE(clock->skipPausesUntil([this] { return tells(north) && tells(south); }));
    }
    void start() {
        program = std::make_unique<QObject>();
        followNotices(scope, program.get());
    }
    GuestAccess &access(const QString &owner) {
        return *service.state.access(service.state.accountNamed(owner)->id, service.state.accountNamed(guestEmail)->id);
    }
    void hideItinerary(const QString &owner) {
        JsonObject rights = access(owner).rights;
        rights.set("allow_tour_itinerary", false);
        rights.set("allow_plan", true);
        access(owner).rights = rights;
        access(owner).tourRights = {{access(owner).tours.first(), rights}};
    }
    void synchronise() { resultOf(scope.notifier(tourListProvider).syncAllData()); }
    void work(const QString &owner) { enterAccount(scope, QString::number(service.state.accountNamed(owner)->id)); }

    bool tells(const QString &tourId) { // of its days
        return std::ranges::any_of(machine.notifications->scheduled, [&](const auto &each) {
            return each.second.notification.payload.startsWith("event|" + tourId);
        });
    }
    bool rings(const QString &reminderId) {
        return machine.notifications->scheduled.contains(notificationId(reminderId));
    }
    void remind(const QString &tourId, const QString &id) { // from another computer
        const Reminder reminder{.id = id, .text = "Call the hall", .dateTime = clock->now().addDays(1)};
        resultOf(scope.read(tourRepositoryProvider)
                     ->change(scope.read(signedInUserIdProvider), tourId,
                              [&](const Tour &tour) { return withReminder(tour, reminder); }));
    }
    std::unique_ptr<QObject> program;
    QString north, south; // tours of both owners
};

TEST_F(DayNoticesTest, TheyComeWhenTheUserWantsThemInWhateverAccountHeWorks) {
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    resultOf(settings.setNotificationsEnabled(false));
    EXPECT_TRUE(machine.notifications->scheduled.empty()) << "also when another computer has turned them off";
    work(ownerEmail); // who wants them
    resultOf(settings.restoreSettingsFromCloud());
    EXPECT_FALSE(scope.read(settingsProvider).value().notificationsEnabled);
    EXPECT_TRUE(machine.notifications->scheduled.empty());

    resultOf(settings.requestAndEnableNotifications({}));
    EXPECT_TRUE(tells(north) && tells(south));
    EXPECT_EQ(service.state.accountNamed(guestEmail)->settings[u"notificationsEnabled"], Json(true));
    enterAccount(scope);
    EXPECT_TRUE(scope.read(settingsProvider).value().notificationsEnabled);
}

TEST_F(DayNoticesTest, DaysThatAreHiddenWhileTheGuestIsElsewhereAreToldNoMore) {
    hideItinerary(ownerEmail);
    synchronise();
    EXPECT_FALSE(tells(north)) << "he works in his own account";
    EXPECT_TRUE(tells(south));
    work(ownerEmail);
    access(secondOwnerEmail).tours.clear();
    synchronise();
    EXPECT_FALSE(tells(south)) << "he works for somebody else";
    enterAccount(scope);
    synchronise();
    EXPECT_FALSE(tells(north) || tells(south));
}

TEST_F(DayNoticesTest, DaysThatAreHiddenWhileTheProgramIsClosedAreToldNoMore) {
    program.reset();
    hideItinerary(ownerEmail);
    synchronise();
    EXPECT_TRUE(tells(north));
    start();
    EXPECT_TRUE(runUntil([this] { return !tells(north); }));
    EXPECT_TRUE(tells(south));
}

TEST_F(DayNoticesTest, TheyStayWhileTheSettingsOfWhoSignsInAgainAreOnTheirWay) {
    resultOf(scope.notifier(authStateProvider).logout());
    service.fail("GET user-settings", {.status = 503});
    signIn(guestEmail);
    synchronise();
    EXPECT_FALSE(scope.read(settingsProvider).value().notificationsEnabled);
    EXPECT_TRUE(tells(north) && tells(south));
    service.heal();
    service.state.accountNamed(guestEmail)->settings.set("notificationsEnabled", false);
    synchronise();
    EXPECT_TRUE(runUntil([this] { return machine.notifications->scheduled.empty(); })) << "he doesn't want them";
}

TEST_F(DayNoticesTest, AReminderOfAnotherComputerRingsAndADeletedOneDoesNotWithoutOpeningTheTour) {
    JsonObject &there = service.state.tour(south)->document;
    const Reminder reminder{.id = "new", .text = "Call the hall", .dateTime = clock->now().addDays(1)};
    there.set("reminders", Json::List{reminder.toMap()});
    synchronise();
    EXPECT_TRUE(clock->skipPausesUntil([&] { return rings("new"); }));
    there.set("reminders", Json::List());
    synchronise();
    EXPECT_TRUE(clock->skipPausesUntil([&] { return !rings("new"); }));
}

TEST_F(DayNoticesTest, AReminderRingsWhereverItsUserWorks) {
    const auto own = resultOf(scope.notifier(tourListProvider).createTour({{"name", "Solo"}}, true)).tour;
    ASSERT_TRUE(own);
    remind(south, "of an owner");
    EXPECT_TRUE(rings("of an owner"));
    work(ownerEmail);
    remind(own->id, "own");
    remind(south, "of another owner");
    EXPECT_TRUE(rings("own") && rings("of another owner"));
}

} // namespace
