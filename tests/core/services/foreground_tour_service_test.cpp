#include "core/services/foreground_tour_service.h"

#include <gtest/gtest.h>

namespace {

struct FakeForegroundService : ForegroundService {
    std::shared_ptr<ForegroundTaskHandler> handler;
    QString shown;
    bool runs = true;

    void setTaskHandler(std::shared_ptr<ForegroundTaskHandler> given) override { handler = std::move(given); }
    Task<bool> updateService(QString title, QString text) override {
        shown = title + ": " + text;
        co_return runs;
    }
    Task<bool> stopService() override { co_return std::exchange(runs, false); }
};

} // namespace

TEST(ForegroundTourService, ShowsWhatItWasSentAndStopsOnCommand) {
    const auto service = std::make_shared<FakeForegroundService>();
    startCallback(service);
    const auto shownAfter = [&](const Json &data) {
        (void)service->handler->onReceiveData(data);
        service->handler->onRepeatEvent(DateTime::now());
        return service->shown;
    };
    EXPECT_EQ(shownAfter({}), "Tour Generation: Initializing... (0%)");
    EXPECT_EQ(shownAfter(JsonObject{{"progress", 40}}), "Tour Generation: Initializing... (40%)");
    EXPECT_EQ(shownAfter(JsonObject{{"step", "Finding Venues"}}), "Tour Generation: Finding Venues (40%)");
    EXPECT_EQ(shownAfter("stop"), "Tour Generation: Finding Venues (40%)");
    EXPECT_EQ(shownAfter(JsonObject{{"command", "pause"}, {"progress", 50}}), "Tour Generation: Finding Venues (50%)");
    EXPECT_TRUE(service->runs);
    (void)shownAfter(JsonObject{{"command", "stop"}});
    EXPECT_FALSE(service->runs);
    service->handler = nullptr;
}
