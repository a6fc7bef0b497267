#pragma once
// Keeps notifications until their time has come, also across restarts: this desktop can't do that for a program. Each is
// for the user who was signed in when it was made: nobody else sees it, and it waits for a day until that user is back.
// A time without a zone is that of the clock on the wall, wherever the user is by then.
#include "core/async/clock.h"
#include "core/platform/key_value_store.h"
#include "core/platform/notifications.h"

class NotificationSchedule : public QObject {
public:
    NotificationSchedule(std::shared_ptr<KeyValueStore> box, std::shared_ptr<Clock> clock,
                         std::function<Task<>(Notification)> show);
    static void setUser(KeyValueStore &box, const QString &userId) { (void)box.set(userKey, userId); }
    void start(); // also shows what became due in the last day, while nobody was there to show it
    Task<> add(const Notification &notification, DateTime at); // in place of an older one with the same id
    Task<> remove(int id);
    Task<> clear();

private:
    Task<> watch(int run);
    std::optional<std::chrono::microseconds> showDue(DateTime now); // how long to wait before looking again
    Task<> showNow(QString key, Notification notification);
    QString keyOf(int id) const;
    bool isOfUser(const QString &key) const;
    static constexpr char userKey[] = "user";

    const std::shared_ptr<KeyValueStore> box;
    const std::shared_ptr<Clock> clock;
    const std::function<Task<>(Notification)> show;
    QSet<QString> beingShown; // keys
    std::optional<Instant> nextLook;
    int run = 0;
};
