#include "core/services/api_service.h"

#include "core/async/on_worker.h"
#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

namespace {

void logRefusedTour(const HttpFailure &failure) {
    debugPrint(QString("[API] createTour response statusCode: %1").arg(failure.status()));
    debugPrint("[API] createTour response data: " + failure.json().text());
}

const Json &eitherOf(const Json &map, QStringView key, QStringView otherKey) {
    const Json &value = map[key];
    return value.isNull() ? map[otherKey] : value;
}

// Lists and their elements come as such or as JSON text.
Json decoded(const Json &value) {
    if (!value.isText() || value.toString().isEmpty()) return value;
    return Json::parse(value.toString()).value_or(value);
}

Json::List elementsOf(const Json &value) {
    const Json list = decoded(value);
    if (!list.isNull() && !list.isList()) throw ApiException("The tour's venues are no list");
    return list.list();
}

Shared<Venue> readVenue(const Json &element) {
    try {
        return std::make_shared<const Venue>(Venue::fromMap(decoded(element)));
    } catch (const ReadError &) {
        return nullptr;
    }
}

} // namespace

Task<JsonObject> ApiService::createTour(Tour tour, QString accountId, Sender sender) {
    try {
        const QByteArray content = co_await onWorker([tour] { return Json(tour.toJson()).toUtf8(); });
        requireUser(sender.userId);
        auto request = withoutWaiting(restRequest("POST", "tours" + query({{"account_id", filled(accountId)}})));
        request.body = content;
        request.mustNotArriveTwice = true;
        const auto answer = (co_await send(std::move(request))).json;
        if (!answer.isMap()) co_return co_await readTour(tour.id); // some servers confirm with a word
        const Json &success = answer[u"success"];
        if (success == Json(true)) co_return (co_await fetchFullTour(tour.id)).value_or(JsonObject());
        if (success.isNull() && answer[u"id"].text() == tour.id) co_return answer.map();
        throw ApiException(answer[u"message"].toString("The web service did not store the tour"));
    } catch (const HttpFailure &failure) {
        logApiError("createTour", failure);
        logRefusedTour(failure);
        throw;
    } catch (const std::exception &failure) {
        logApiError("createTour", failure);
        throw;
    }
}

Task<JsonObject> ApiService::readTour(QString tourId) {
    const auto answer = co_await send(withoutWaiting(restRequest("GET", "tours/" + segment(tourId))));
    if (answer.status != 200 || !answer.json.isMap()) throw ApiException("The web service gave no tour");
    QStringList keys;
    for (const auto &member : answer.json.map()) keys << member.key;
    debugPrint("[API] fetchFullTour keys: [" + keys.join(", ") + "]");
    co_return answer.json.map();
}

Task<std::optional<JsonObject>> ApiService::fetchFullTour(QString tourId) {
    try {
        co_return co_await readTour(tourId);
    } catch (const std::exception &failure) {
        logApiError("fetchFullTour", failure);
        co_return std::nullopt;
    }
}

Task<QList<Shared<Venue>>> ApiService::fetchProcessedTourData(QString tourId) {
    try {
        const auto answer = co_await send(withoutWaiting(restRequest("GET", "tours/" + segment(tourId))));
        if (answer.status != 200 || !answer.json.isMap()) co_return {};
        const auto discovered = elementsOf(eitherOf(answer.json, u"discovered_venues", u"discoveredVenues"));
        const auto saved = elementsOf(eitherOf(answer.json, u"savedVenues", u"saved_venues"));

        QList<Shared<Venue>> venues;
        QHash<QString, qsizetype> places;
        for (const auto &element : discovered + saved) {
            const auto venue = readVenue(element);
            if (!venue) continue;
            const auto place = places.value(venue->key(), venues.size());
            places.insert(venue->key(), place);
            if (place < venues.size())
                venues[place] = venue;
            else
                venues << venue;
        }
        co_return venues;
    } catch (const std::exception &failure) {
        logApiError("fetchProcessedTourData", failure);
        co_return {};
    }
}

Task<> ApiService::deleteTour(QString tourId, Sender sender) {
    try {
        requireUser(sender.userId);
        const QString actingUserId = sender.actingUserId.value_or(session.actingUserId());
        co_await send(withoutWaiting(
            restRequest("DELETE", "tours/" + segment(tourId) + query({{"user_id", filled(actingUserId)}}))));
    } catch (const HttpFailure &failure) {
        const QString message = failure.json().isNull() ? failure.message() : failure.json().text();
        debugPrint("[API] deleteTour error: " + message);
        throw HttpFailure(failure.kind, "Server error: " + message, failure.request, failure.answer);
    } catch (const std::exception &failure) {
        logApiError("deleteTour", failure);
        throw;
    }
}

Task<bool> ApiService::checkTourName(QString name) {
    auto request = withoutWaiting(restRequest(
        "GET", "tours/check-name" + query({{"name", name}, {"account_id", filled(session.actingUserId())}})));
    request.longest = std::chrono::seconds(3); // somebody waits to create the tour
    try {
        const auto answer = co_await send(std::move(request));
        if (!answer.json[u"exists"].isBool())
            throw ApiException("The web service did not say whether the name is taken");
        co_return answer.json[u"exists"] == Json(true);
    } catch (const std::exception &failure) {
        logApiError("checkTourName", failure);
        throw;
    }
}

Task<bool> ApiService::syncArtistData(QString tourId, QString artist, Json::List gigRows) {
    co_return co_await isDone("syncArtistData", restRequest("POST", "tours/" + segment(tourId) + "/artists/sync",
                                                            JsonObject{{"artist", artist}, {"rows", gigRows}}));
}
