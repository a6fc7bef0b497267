#pragma once
// A user whose wizard is answered, and the sample world in which his tour is generated.
//     startTourGeneration(scope, answers);
//     ASSERT_TRUE(untilEnd());
#include "features/research/data/web_pages.h"
#include "features/tour_setup/application/tour_generation.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "local_service/web/web_world.h"
#include "support/local_installation.h"
#include "support/sample_pages.h"
#include "support/scope_fixture.h"

struct LeasedPages : SamplePages { // whose browser somebody may hold
    std::weak_ptr<const void> browser;
    bool isOffline = false;
    Task<std::optional<QString>> fetchPageContent(PageFetch request) override {
        if (!isOffline) co_return co_await SamplePages::fetchPageContent(std::move(request));
        co_return std::nullopt;
    }
    std::shared_ptr<const void> holdBrowser() override {
        auto lease = browser.lock();
        if (!lease) browser = lease = std::make_shared<const int>(0);
        return lease;
    }
};

class GenerationFixture : public ScopeFixture {
protected:
    GenerationFixture() {
        scope.provide(installationProvider, localInstallation(service.address()));
        scope.provide(pageSourceProvider, std::shared_ptr<PageSource>(pages));
        answers = {.name = "Northern Lights",
                   .artist = "Aurora",
                   .dates = {.start = DateTime(QDate(2026, 4, 3)), .end = DateTime(QDate(2026, 4, 12))},
                   .locations = {{"United Kingdom"}},
                   .discoveryMode = VenueDiscoveryMode::City,
                   .cities = {"Leeds, England, United Kingdom", "Glasgow, Scotland, United Kingdom"},
                   .bookingTemplate = "Hello"};
    }
    void SetUp() override {
        signIn(local_service::secondOwnerEmail);
        ASSERT_TRUE(runUntil([this] { // the user's tours are here, with all that they hold
            clock->advance(std::chrono::seconds(1));
            const TourRefs listed = scope.read(tourListProvider).value();
            return scope.read(lastSyncTimestampProvider) && !listed.isEmpty() &&
                   std::ranges::none_of(listed, [](const auto &tour) { return tour->isSummary; });
        }));
    }

    BackgroundTourState state() { return scope.read(backgroundTourProvider); }
    bool untilEnd(const std::function<bool()> &orUntil = [] { return false; }) {
        return runUntil([&] {
            clock->advance(std::chrono::seconds(1)); // for the geocoder, and between pages
            return orUntil() || !state().isGenerating;
        });
    }
    TourRefs tours() {
        return resultOf(scope.read(tourRepositoryProvider)->getTours(scope.read(signedInUserIdProvider)));
    }
    Shared<Tour> generated() { // as it is stored
        const TourRefs all = tours();
        const auto found = std::ranges::find(all, answers.name, [](const auto &tour) { return tour->name; });
        if (found == all.end()) return nullptr;
        return resultOf(scope.read(tourRepositoryProvider)->getTour(scope.read(signedInUserIdProvider), (*found)->id));
    }
    void findOnly(const QList<JsonObject> &venues) {
        service.fail(
            "GET venues/search",
            {.status = 200, .body = JsonObject{{"success", true}, {"data", Json::List(venues.begin(), venues.end())}}});
    }
    QString problems() { // of the steps
        QStringList texts;
        for (const ProcessingStep &step : state().steps)
            if (step.status != ProcessingStatus::Completed) texts << step.title + ": " + step.message;
        return texts.join('\n');
    }

    WizardTourData answers;
    const std::shared_ptr<LeasedPages> pages = std::make_shared<LeasedPages>();
};
