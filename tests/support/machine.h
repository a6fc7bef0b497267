#pragma once
// A computer with the tours of one user, beside others at the same web service. Its disk outlives a restart.
#include "core/services/settings_api.h"
#include "features/tours/data/tour_repository.h"
#include "local_service/local_service.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/run_loop.h"

#include <QThreadPool>

// What the application does with the tours, and what ends with it.
class RunningApp : public QObject {
public:
    RunningApp(std::shared_ptr<ApiService> client, std::shared_ptr<TourApi> api, std::unique_ptr<TourRepository> tours,
               std::function<QString()> userId)
        : client(std::move(client)), api(std::move(api)), tours(std::move(tours)), userId(std::move(userId)) {}

    // As after sign-in: the headers of all tours.
    Task<> synchronise() {
        const auto requestedAt = tours->moment();
        const JsonObject data = co_await received(userData.fetchAllUserData());
        if (data.contains(u"tours"))
            co_await tours->restoreFromSync(userId(), data[u"tours"].list(), true, requestedAt);
        co_await tours->processPendingSyncs();
    }
    // As when the user opens a tour.
    Task<TourRef> open(QString tourId) {
        const auto requestedAt = tours->moment();
        const JsonObject theirs = co_await received(api->fetchFullTour(tourId));
        if (!theirs.isEmpty()) co_await tours->restoreFromSync(userId(), {theirs}, false, requestedAt);
        co_return co_await tours->ensureTourDetailsLoaded(userId(), tourId);
    }

    bool isTalking() const { return Lifetime::hasWork(client.get()) || Lifetime::hasWork(api.get()); }

    const std::shared_ptr<ApiService> client;
    const std::shared_ptr<TourApi> api;
    const std::unique_ptr<TourRepository> tours;

private:
    static Task<JsonObject> received(Task<JsonObject> answer) { // empty when it failed
        try {
            co_return co_await answer;
        } catch (const std::runtime_error &) {
            co_return JsonObject();
        }
    }
    SettingsApi userData{client};
    const std::function<QString()> userId;
};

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
        app.reset();
        QThreadPool::globalInstance()->waitForDone();
        start();
    }
    const QString &userId() const { return user->id; }
    QString file(const QString &path) const { return disk.filePath("documents/" + path); }

    void synchronise() { resultOf(app->synchronise()); }
    TourRef open(const QString &tourId) { return resultOf(app->open(tourId)); }
    TourRef tour(const QString &tourId) { return resultOf(tours->getTour(userId(), tourId)); }
    TourRef change(const QString &tourId, const TourRepository::Change &how) {
        return resultOf(tours->change(userId(), tourId, how));
    }
    void upload(const QString &tourId) { resultOf(tours->syncToCloud(userId(), tourId)); }

    local_service::LocalService &service;
    const std::shared_ptr<FakeClock> clock;
    const std::shared_ptr<FakeConnectivity> connectivity = std::make_shared<FakeConnectivity>();
    std::optional<ApiSession::User> user;
    bool isOnline = true; // else its requests fail
    QStringList hidden;   // lists that the web service keeps from the user, or from a guest of his
    std::unique_ptr<RunningApp> app;
    TourRepository *tours = nullptr; // the app's

private:
    Task<QStringList> hiddenLists() { co_return hidden; }
    void start() {
        const auto client = std::make_shared<ApiService>(ApiService::Needs{
            .installation = {.site = QUrl(service.address())},
            .session = {.user = [this] { return isOnline ? user : std::nullopt; },
                        .actingUserId = [this] { return user ? user->id : QString(); }},
            .connectivity = connectivity,
            .clock = clock,
        });
        const auto api = std::make_shared<TourApi>(client);
        auto repository = std::make_unique<TourRepository>(TourRepository::Needs{
            .api = api,
            .http = std::make_shared<HttpClient>(),
            .connectivity = connectivity,
            .clock = clock,
            .documents = disk.filePath("documents"),
            .signedInUserId = [this] { return user ? user->id : QString(); },
            .actingUserId = [this] { return user ? user->id : QString(); },
            .hiddenLists = [this](auto &&) { return hiddenLists(); },
        });
        tours = repository.get();
        app = std::make_unique<RunningApp>(client, api, std::move(repository), [this] { return userId(); });
    }
    const QTemporaryDir disk;
};
