#pragma once
// The application's notifications on the user's desktop: short confirmations, reminders at their time, and a notice on
// the morning of each coming day of a tour. Showing and scheduling never fail; what went wrong is in the log.
#include "core/async/clock.h"
#include "core/platform/notifications.h"
#include "core/values/records.h"

struct ItineraryItem;
struct Reminder;
struct Tour;

// The same number for the same text in every run, so that a later one can cancel what an earlier one scheduled.
int notificationId(const QString &text);

class NotificationService : public QObject, public std::enable_shared_from_this<NotificationService> {
    Q_OBJECT
public:
    NotificationService(std::shared_ptr<Notifications> desktop, std::shared_ptr<Clock> clock);
    Task<> init();                   // once, before the first notification; without a desktop it only logs that
    Task<bool> requestPermissions(); // a desktop that shows any doesn't ask

    Task<> showInstantNotification(int id, QString title);
    Task<> scheduleReminderNotification(Reminder reminder, QString tourId = {});
    Task<> scheduleTourEventNotification(QString tourName, ItineraryItem day, DateTime at, QString tourId);
    Task<> followTour(Shared<Tour> before, Shared<Tour> now); // announces changed days and reminders anew

    // These tell their callers when the desktop refuses.
    Task<> rescheduleAllReminders(QList<Shared<Tour>> tours);
    Task<> cancelReminderNotification(const QString &reminderId);
    Task<> cancelTourNotifications(Shared<Tour> tour); // of its reminders and days
    Task<> cancelAllNotifications();

Q_SIGNALS:
    // "reminder|<tour id>|<reminder id>" or "event|<tour id>|<date of the day>"
    void notificationClicked(const QString &payload);

private:
    QList<Task<>> scheduleAll(const Tour &tour);
    QList<Task<>> followDays(const Tour &before, const Tour &now);
    QList<Task<>> followReminders(const Tour &before, const Tour &now);
    QList<Shared<ItineraryItem>> daysAhead(const Tour &tour) const;

    const std::shared_ptr<Notifications> desktop;
    const std::shared_ptr<Clock> clock;
    bool initialised = false;
};

std::shared_ptr<NotificationService> makeNotificationService(Ref &ref);
inline constexpr Service<NotificationService> notificationServiceProvider{&makeNotificationService};
