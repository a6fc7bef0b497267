#pragma once
// A computer with the tours of one user, beside others at the same web service. Its disk outlives a restart.
#include "features/tours/data/tour_repository.h"
#include "local_service/local_service.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

class Machine {
public:
    Machine(local_service::LocalService &service, const QString &email, std::shared_ptr<FakeClock> clock)
        : service(service), clock(std::move(clock)) {
        signIn(email);
        start();
    }

    void signIn(const QString &email) {
        const qint64 id = service.state.accountNamed(email)->id;
        user = ApiSession::User{QString::number(id), service.state.tokens.issue(id)};
    }
    // As after a crash: what has not begun to be written is gone.
    void restart() {
        tours.reset();
        start();
    }
    const QString &userId() const { return user->id; }
    QString file(const QString &path) const { return disk.filePath("documents/" + path); }

    // As after sign-in: the headers of all tours.
    void synchronise() {
        const auto requestedAt = tours->moment();
        const JsonObject data = resultOf(api->fetchAllUserData());
        if (data.contains(u"tours"))
            resultOf(tours->restoreFromSync(userId(), data[u"tours"].list(), true, requestedAt));
        resultOf(tours->processPendingSyncs());
    }
    // As when the user opens a tour.
    TourRef open(const QString &tourId) {
        const auto requestedAt = tours->moment();
        const auto theirs = resultOf(api->fetchFullTour(tourId));
        if (theirs) resultOf(tours->restoreFromSync(userId(), {*theirs}, false, requestedAt));
        return resultOf(tours->ensureTourDetailsLoaded(userId(), tourId));
    }
    TourRef tour(const QString &tourId) { return resultOf(tours->getTour(userId(), tourId)); }
    TourRef change(const QString &tourId, const TourRepository::Change &how) {
        return resultOf(tours->change(userId(), tourId, how));
    }
    void upload(const QString &tourId) { resultOf(tours->syncToCloud(userId(), tourId)); }

    local_service::LocalService &service;
    const std::shared_ptr<FakeClock> clock;
    const std::shared_ptr<FakeConnectivity> connectivity = std::make_shared<FakeConnectivity>();
    std::optional<ApiSession::User> user;
    std::shared_ptr<ApiService> api;
    std::unique_ptr<TourRepository> tours;

private:
    void start() {
        api = std::make_shared<ApiService>(ApiService::Needs{
            .installation = {.site = QUrl(service.address())},
            .session = {.user = [this] { return user; },
                        .actingUserId = [this] { return user ? user->id : QString(); }},
            .connectivity = connectivity,
            .clock = clock,
        });
        tours = std::make_unique<TourRepository>(TourRepository::Needs{
            .api = api,
            .http = std::make_shared<HttpClient>(),
            .connectivity = connectivity,
            .clock = clock,
            .documents = disk.filePath("documents"),
            .signedInUserId = [this] { return user ? user->id : QString(); },
            .actingUserId = [this] { return user ? user->id : QString(); },
        });
    }
    const QTemporaryDir disk;
};
