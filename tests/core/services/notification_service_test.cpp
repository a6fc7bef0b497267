#include "core/services/notification_service.h"

#include "core/platform/platform_error.h"
#include "core/services/background_service.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

class NotificationServiceTest : public testing::Test {
protected:
    const std::shared_ptr<FakeNotifications> desktop = std::make_shared<FakeNotifications>();
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>(DateTime(QDate(2026, 3, 1), QTime(8, 0)));
    const std::shared_ptr<NotificationService> service = std::make_shared<NotificationService>(desktop, clock);

    DateTime in(std::chrono::minutes time) const { return clock->now() + time; }
    static Shared<Reminder> reminder(const QString &id, std::optional<DateTime> at, bool completed = false) {
        return shared(Reminder{.id = id, .text = "Call the venue", .dateTime = at, .isCompleted = completed});
    }
    static Shared<ItineraryItem> day(DateTime date, const QString &activity = "Show Day") {
        return shared(ItineraryItem{.date = date, .activity = activity, .locationName = "Hamburg"});
    }
    QStringList scheduled() const {
        QStringList all;
        for (const auto &[id, each] : desktop->scheduled) all << each.notification.payload + " " + each.at.toIso();
        all.sort();
        return all;
    }
};

TEST_F(NotificationServiceTest, AReminderIsShownAtItsTimeUnlessThatIsOver) {
    resultOf(service->scheduleReminderNotification(*reminder("r1", in(1min)), "t1"));
    resultOf(service->scheduleReminderNotification(*reminder("r2", in(1min), true)));
    resultOf(service->scheduleReminderNotification(*reminder("r3", in(-1min))));
    resultOf(service->scheduleReminderNotification(*reminder("r4", {})));
    EXPECT_EQ(scheduled(),
              QStringList({"reminder|t1|r1 2026-03-01T08:01:00.000", "reminder||r2 2026-03-01T08:01:00.000"}));
    const Notification &shown = desktop->scheduled.at(notificationId("r1")).notification;
    EXPECT_EQ(shown.title, "Velquarin Reminder");
    EXPECT_EQ(shown.body, "Call the venue");

    resultOf(service->cancelReminderNotification("r1"));
    EXPECT_FALSE(desktop->scheduled.contains(notificationId("r1")));
}

TEST_F(NotificationServiceTest, ADesktopThatShowsNoneAllowsNone) {
    desktop->failure = "The name org.freedesktop.Notifications was not provided";
    EXPECT_FALSE(resultOf(service->requestPermissions()));
    desktop->failure.clear();
    EXPECT_TRUE(resultOf(service->requestPermissions()));
}

TEST_F(NotificationServiceTest, ADayIsNamedAfterItsActivity) {
    const std::pair<const char *, const char *> cases[] = {{"Travel to the SHOW", "Show Day: North"},
                                                           {"travel day", "Travel Day: North"},
                                                           {"Day Off", "Event Day: North"}};
    for (const auto &[activity, title] : cases) {
        const auto item = day(DateTime(QDate(2026, 3, 9)), activity);
        resultOf(service->scheduleTourEventNotification("North", *item, item->date, "t1"));
        const auto &shown = desktop->scheduled.at(notificationId("t1_2026-03-09T00:00:00.000")).notification;
        EXPECT_EQ(shown.title, title);
        EXPECT_EQ(shown.body, QString(activity) + " at Hamburg");
    }
    const ItineraryItem nowhere{.date = DateTime(QDate(2026, 3, 9)), .activity = "Day Off"};
    resultOf(service->scheduleTourEventNotification("North", nowhere, nowhere.date, "t1"));
    EXPECT_EQ(desktop->scheduled.at(notificationId("t1_2026-03-09T00:00:00.000")).notification.body, "Day Off");
}

TEST_F(NotificationServiceTest, ReschedulingBringsWhatLiesAheadOnceAndNothingElse) {
    const QDate today(2026, 3, 1);
    const TourPlan old{.itinerary = {day(DateTime(today.addDays(9)))}};
    const TourPlan current{
        .itinerary = {day(DateTime(today.addDays(-1))), day(DateTime(today)), day(DateTime::utc(today.addDays(1)))}};
    Tour north{.id = "t1", .name = "North"};
    north.tourPlans = {shared(old), shared(current)};
    north.reminders = {reminder("done", in(1h), true), reminder("open", in(1h))};
    const Tour south{.id = "t2", .name = "South", .tourPlans = {shared(TourPlan{.itinerary = {day(DateTime(today))}})}};

    (void)desktop->schedule({.id = 7, .payload = "stale"}, clock->now());
    for (int i = 0; i < 2; ++i) {
        resultOf(service->rescheduleAllReminders({shared(north), shared(south)}));
        EXPECT_EQ(scheduled(), QStringList({"event|t1|2026-03-01T00:00:00.000 2026-03-01T09:00:00.000",
                                            "event|t1|2026-03-02T00:00:00.000Z 2026-03-02T09:00:00.000",
                                            "event|t2|2026-03-01T00:00:00.000 2026-03-01T09:00:00.000",
                                            "reminder|t1|open 2026-03-01T09:00:00.000"}));
    }
    resultOf(service->cancelTourNotifications(shared(north)));
    EXPECT_EQ(scheduled(), QStringList("event|t2|2026-03-01T00:00:00.000 2026-03-01T09:00:00.000"));
}

TEST_F(NotificationServiceTest, AChangedItineraryIsAnnouncedAnew) {
    const auto on = [](int date) { return DateTime(QDate(2026, 3, date)); };
    const auto tour = [](const QList<Shared<ItineraryItem>> &days) {
        return shared(Tour{.id = "t1", .name = "North", .tourPlans = {shared(TourPlan{.itinerary = days})}});
    };
    const auto before = tour({day(on(2)), day(on(3), "Day Off"), day(on(4))});
    resultOf(service->rescheduleAllReminders({before}));
    desktop->scheduled.erase(notificationId("t1_" + on(4).toIso())); // shows whether an unchanged day is left alone
    resultOf(service->followTour(before, tour({day(on(3)), day(on(4)), day(on(5), "Day Off")})));
    EXPECT_EQ(scheduled(), QStringList({"event|t1|2026-03-03T00:00:00.000 2026-03-03T09:00:00.000",
                                        "event|t1|2026-03-05T00:00:00.000 2026-03-05T09:00:00.000"}));
    EXPECT_EQ(desktop->scheduled.at(notificationId("t1_" + on(3).toIso())).notification.title, "Show Day: North");
}

TEST_F(NotificationServiceTest, RemindersOfOtherComputersRingHereToo) {
    const auto tour = [](const QList<Shared<Reminder>> &reminders) {
        return shared(Tour{.id = "t1", .name = "North", .reminders = reminders});
    };
    const auto before = tour({reminder("gone", in(1h)), reminder("done", in(1h)), reminder("kept", in(1h))});
    resultOf(service->rescheduleAllReminders({before}));
    desktop->scheduled.erase(notificationId("kept")); // shows whether an unchanged one is left alone
    resultOf(service->followTour(
        before, tour({reminder("done", in(1h), true), before->reminders.last(), reminder("new", in(2h))})));
    EXPECT_EQ(scheduled(), QStringList("reminder|t1|new 2026-03-01T10:00:00.000"));
}

TEST_F(NotificationServiceTest, ADesktopWithoutNotificationsStopsNobodyButThoseWhoMustKnow) {
    desktop->failure = "no notification service";
    resultOf(service->init());
    resultOf(service->showInstantNotification(1, "Tour Created!"));
    resultOf(service->scheduleReminderNotification(*reminder("r1", in(1min))));
    EXPECT_THROW(resultOf(service->cancelAllNotifications()), PlatformError);
    EXPECT_THROW(resultOf(service->rescheduleAllReminders({})), PlatformError);

    desktop->failure.clear();
    resultOf(service->init());
    EXPECT_TRUE(desktop->started);
}

TEST_F(NotificationServiceTest, AClickIsPassedOn) {
    QStringList clicks;
    QObject::connect(service.get(), &NotificationService::notificationClicked,
                     [&clicks](const QString &payload) { clicks << payload; });
    Q_EMIT desktop->clicked("reminder|t1|r1");
    EXPECT_EQ(clicks, QStringList("reminder|t1|r1"));
}

struct FakeBackgroundTasks : BackgroundTasks, MayFail {
    QStringList registered;
    Task<> initialize(std::function<void(QString)>) override {
        work();
        co_return;
    }
    Task<> registerPeriodic(QString name) override {
        registered << name;
        co_return;
    }
};

TEST(BackgroundService, RegistersItsTaskWhereTheSystemHasAPlaceForIt) {
    const auto tasks = std::make_shared<FakeBackgroundTasks>();
    BackgroundService service(tasks);
    tasks->failure = "not here";
    resultOf(service.initialize());
    EXPECT_EQ(tasks->registered, QStringList());
    tasks->failure.clear();
    resultOf(service.initialize());
    EXPECT_EQ(tasks->registered, QStringList("check_emails_task"));
}

} // namespace
