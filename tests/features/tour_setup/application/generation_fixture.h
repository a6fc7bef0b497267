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
#include "local_service/installation_settings.h"
#include "local_service/web/web_world.h"
#include "support/sample_pages.h"
#include "support/scope_fixture.h"

class GenerationFixture : public ScopeFixture {
protected:
    GenerationFixture() {
        auto settings = local_service::installationSettings(service.address());
        scope.provide(installationProvider,
                      readInstallation([&settings](const char *name) { return settings.value(name); }));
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
        signIn(local_service::ownerEmail);
        ASSERT_TRUE(runUntil([this] { return !scope.read(tourListProvider).value().isEmpty(); }));
    }

    BackgroundTourState state() { return scope.read(backgroundTourProvider); }
    bool untilEnd(const std::function<bool()> &orUntil = [] { return false; }) {
        return runUntil([&] {
            clock->advance(std::chrono::seconds(1)); // for the geocoder, and between pages
            return orUntil() || !state().isGenerating;
        });
    }
    Shared<Tour> generated() { // as it is stored
        if (!state().createdTour) return nullptr;
        return resultOf(scope.read(tourRepositoryProvider)->getTour(scope.read(signedInUserIdProvider),
                                                                   state().createdTour->id));
    }
    QString problems() { // of the steps
        QStringList texts;
        for (const ProcessingStep &step : state().steps)
            if (step.status != ProcessingStatus::Completed) texts << step.title + ": " + step.message;
        return texts.join('\n');
    }

    WizardTourData answers;
    const std::shared_ptr<SamplePages> pages = std::make_shared<SamplePages>();
};
