#pragma once
// A job that the system keeps alive outside the application's screens, with a notification of its own. No desktop has
// such a facility; this is what a system must offer that does.
#include "core/async/task.h"
#include "core/values/date_time.h"
#include "core/values/json.h"

class ForegroundTaskHandler { // learns what happens to the job
public:
    virtual ~ForegroundTaskHandler() = default;
    virtual void onStart(const DateTime &at, const QString &starter) = 0;
    virtual void onRepeatEvent(const DateTime &at) = 0;
    virtual void onDestroy(const DateTime &at) = 0;
    virtual Task<> onReceiveData(Json data) = 0; // from the application
    virtual void onNotificationButtonPressed(const QString &id) = 0;
    virtual void onNotificationPressed() = 0;
};

class ForegroundService {
public:
    virtual ~ForegroundService() = default;
    virtual void setTaskHandler(std::shared_ptr<ForegroundTaskHandler> handler) = 0;
    virtual Task<bool> updateService(QString title, QString text) = 0; // its notification; false when it isn't running
    virtual Task<bool> stopService() = 0;
};
