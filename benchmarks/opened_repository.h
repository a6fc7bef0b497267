#pragma once
// The tours of a folder, without the rest of the application.
#include "features/tours/data/tour_repository.h"
#include "support/fake_platform.h"

struct ServiceAccess { // none: offline
    QString address, userId, token;
};

struct Opened {
    std::shared_ptr<TourApi> api;
    std::unique_ptr<TourRepository> tours;
};

inline Opened openRepository(const QString &documents, const ServiceAccess &access = {}) {
    const auto clock = std::make_shared<Clock>();
    const auto userId = [access] { return access.userId; };
    const auto client = std::make_shared<ApiService>(ApiService::Needs{
        .installation = {.site = QUrl(access.address)},
        .session = {.user = [access] { return ApiSession::User{access.userId, access.token}; }, .actingUserId = userId},
        .connectivity = std::make_shared<FakeConnectivity>(),
        .clock = clock});
    const auto api = std::make_shared<TourApi>(client);
    return {api, std::make_unique<TourRepository>(TourRepository::Needs{
                     .api = api,
                     .http = std::make_shared<HttpClient>(),
                     .clock = clock,
                     .documents = documents,
                     .signedInUserId = userId,
                     .actingUserId = userId,
                 })};
}
