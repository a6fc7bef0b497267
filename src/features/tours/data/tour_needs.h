#pragma once
#include "core/async/clock.h"
#include "core/platform/connectivity.h"
#include "core/services/tour_api.h"

// What the tours' storage needs of the rest of the application.
struct TourNeeds {
    std::shared_ptr<TourApi> api;
    std::shared_ptr<HttpClient> http; // for files that lie at public addresses
    std::shared_ptr<Connectivity> connectivity;
    std::shared_ptr<Clock> clock;
    QString documents;                       // the user's documents folder
    std::function<QString()> signedInUserId; // empty while nobody is signed in
    std::function<QString()> actingUserId;   // on whose behalf
    // Lists of a tour that the web service may keep from this user, or from a guest of his, by the rights of this moment.
    // Throws when they can't be learned.
    std::function<Task<QStringList>(QString tourId)> hiddenLists = [](QString) -> Task<QStringList> {
        co_return QStringList();
    };

    bool isSignedIn(const QString &userId) const { return signedInUserId() == userId; }
};
