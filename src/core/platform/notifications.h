#pragma once
// The notifications of the user's desktop. Failures are PlatformErrors.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/values/date_time.h"

struct Notification {
    int id = 0; // a new one takes the place of an older one with the same id
    QString title;
    QString body;
    QString payload; // comes back when the user clicks it
    bool operator==(const Notification &) const = default;
};

class Notifications : public QObject {
    Q_OBJECT
public:
    virtual Task<> start() = 0; // before anything else
    virtual Task<> show(Notification notification) = 0;
    virtual Task<> schedule(Notification notification, DateTime at) = 0;
    virtual Task<> cancel(int id) = 0; // shown or scheduled
    virtual Task<> cancelAll() = 0;

Q_SIGNALS:
    void clicked(const QString &payload); // only those with a payload
};

std::shared_ptr<Notifications> systemNotifications(Ref &ref);
inline constexpr Service<Notifications> notificationsProvider{&systemNotifications};
