#include "core/services/foreground_tour_service.h"

#include "core/log/debug_print.h"
#include "core/values/fields.h"

void TourGenerationTaskHandler::onStart(const DateTime &at, const QString &starter) {
    debugPrint("[ForegroundTask] Task started at " + at.toIso() + " by " + starter);
}

void TourGenerationTaskHandler::onRepeatEvent(const DateTime &) {
    (void)service->updateService("Tour Generation", QString("%1 (%2%)").arg(step).arg(progress));
}

void TourGenerationTaskHandler::onDestroy(const DateTime &at) {
    debugPrint("[ForegroundTask] Task destroyed at " + at.toIso());
}

Task<> TourGenerationTaskHandler::onReceiveData(Json data) {
    if (!data.isMap()) co_return;
    if (data[u"progress"].isNumber()) progress = as::truncatedNumber(data[u"progress"]);
    if (data[u"step"].isText()) step = data[u"step"].text();
    if (data[u"command"] == Json("stop")) co_await service->stopService();
}

void TourGenerationTaskHandler::onNotificationButtonPressed(const QString &id) {
    debugPrint("[ForegroundTask] Button pressed: " + id);
}

void TourGenerationTaskHandler::onNotificationPressed() { debugPrint("[ForegroundTask] Notification pressed"); }

void startCallback(const std::shared_ptr<ForegroundService> &service) {
    service->setTaskHandler(std::make_shared<TourGenerationTaskHandler>(service));
}
