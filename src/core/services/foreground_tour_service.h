#pragma once
// The generation of a tour as a job of the system: it tells its progress in the job's notification, as far as the
// application sends it.
#include "core/platform/foreground_service.h"

class TourGenerationTaskHandler : public ForegroundTaskHandler {
public:
    explicit TourGenerationTaskHandler(std::shared_ptr<ForegroundService> service) : service(std::move(service)) {}

    void onStart(const DateTime &at, const QString &starter) override;
    void onRepeatEvent(const DateTime &at) override;
    void onDestroy(const DateTime &at) override;
    Task<> onReceiveData(Json data) override; // {"progress": 40, "step": "Finding Venues", "command": "stop"}
    void onNotificationButtonPressed(const QString &id) override;
    void onNotificationPressed() override;

private:
    const std::shared_ptr<ForegroundService> service;
    qint64 progress = 0; // per cent
    QString step = "Initializing...";
};

void startCallback(const std::shared_ptr<ForegroundService> &service); // where the system begins the job
