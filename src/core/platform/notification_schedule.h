#pragma once
// Keeps notifications until their time has come, also across restarts: this desktop can't do that for a program.
#include "core/async/clock.h"
#include "core/platform/key_value_store.h"
#include "core/platform/notifications.h"

class NotificationSchedule : public QObject {
public:
    NotificationSchedule(std::shared_ptr<KeyValueStore> box, std::shared_ptr<Clock> clock,
                         std::function<void(Notification)> show);
    void start(); // also shows what became due in the last day, while nobody was there to show it
    Task<> add(const Notification &notification, DateTime at); // in place of an older one with the same id
    Task<> remove(int id);
    Task<> clear();

private:
    Task<> watch(int run);
    std::optional<DateTime> showDue(DateTime now); // when the next one is due

    const std::shared_ptr<KeyValueStore> box;
    const std::shared_ptr<Clock> clock;
    const std::function<void(Notification)> show;
    std::optional<DateTime> nextLook; // at the clock
    int run = 0;
};
