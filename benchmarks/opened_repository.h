#pragma once
// The tours of a folder, without the rest of the application.
#include "features/tours/data/tour_repository.h"
#include "support/fake_platform.h"

struct ServiceAccess { // none: offline
    QString address, userId, token;
};

inline std::unique_ptr<TourRepository> openRepository(const QString &documents, const ServiceAccess &access = {}) {
    const auto clock = std::make_shared<Clock>();
    const auto userId = [access] { return access.userId; };
    const auto client = std::make_shared<ApiService>(ApiService::Needs{
        .installation = {.site = QUrl(access.address)},
        .session = {.user = [access] { return ApiSession::User{access.userId, access.token}; }, .actingUserId = userId},
        .connectivity = std::make_shared<FakeConnectivity>(),
        .clock = clock});
    return std::make_unique<TourRepository>(TourRepository::Needs{
        .api = std::make_shared<TourApi>(client),
        .http = std::make_shared<HttpClient>(),
        .clock = clock,
        .documents = documents,
        .signedInUserId = userId,
        .actingUserId = userId,
    });
}
