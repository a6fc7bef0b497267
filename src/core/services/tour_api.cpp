#include "core/services/tour_api.h"

#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "core/values/fields.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"

namespace {

constexpr int noSuchTour = 404;
constexpr std::chrono::hours slowLine(1); // on which a large tour comes and goes

void logRefusedTour(const HttpFailure &failure) {
    debugPrint(QString("[API] createTour response statusCode: %1").arg(failure.status()));
    debugPrint("[API] createTour response data: " + failure.json().text());
}

JsonObject tourIn(const Json &answer) {
    if (!answer.isMap()) throw ApiException("The web service gave no tour");
    QStringList keys;
    for (const auto &member : answer.map()) keys << member.key;
    debugPrint("[API] fetchFullTour keys: [" + keys.join(", ") + "]");
    return answer.map();
}

const Json &eitherOf(const Json &map, QStringView key, QStringView otherKey) {
    const Json &value = map[key];
    return value.isNull() ? map[otherKey] : value;
}

Json::List elementsOf(const Json &value) {
    const auto list = as::list(value);
    if (!list && !value.isNull()) throw ApiException("The tour's venues are no list");
    return list.value_or(Json::List());
}

Shared<Venue> readVenue(const Json &element) {
    try {
        return std::make_shared<const Venue>(Venue::fromMap(element));
    } catch (const ReadError &) {
        return nullptr;
    }
}

QList<Shared<Venue>> venuesIn(const Json &list) {
    if (!list.isList()) throw ApiException("The web service gave no venues");
    QList<Shared<Venue>> venues;
    for (const auto &element : list.list())
        if (const auto venue = readVenue(element)) venues << venue;
    return venues;
}

// Those that are in both lists once, where the discovered one is and as it was saved.
QList<Shared<Venue>> venuesOfTour(const Json &tour) {
    if (!tour.isMap()) throw ApiException("The web service gave no tour");
    const auto discovered = elementsOf(eitherOf(tour, u"discovered_venues", u"discoveredVenues"));
    const auto saved = elementsOf(eitherOf(tour, u"savedVenues", u"saved_venues"));
    QList<Shared<Venue>> venues;
    QHash<QString, qsizetype> places;
    for (const auto &venue : venuesIn(Json(discovered + saved))) {
        const auto place = places.value(venue->key(), venues.size());
        places.insert(venue->key(), place);
        if (place < venues.size())
            venues[place] = venue;
        else
            venues << venue;
    }
    return venues;
}

bool isNameTaken(const Json &answer) {
    if (!answer[u"exists"].isBool()) throw ApiException("The web service did not say whether the name is taken");
    return answer[u"exists"] == Json(true);
}

} // namespace

Task<JsonObject> TourApi::createTour(Tour tour, QString accountId, Sender sender, JsonObject alsoStored,
                                     bool isReadBack) {
    try {
        const QByteArray content = co_await onWorker([tour, alsoStored] {
            JsonObject document = tour.toJson();
            for (const auto &[key, value] : alsoStored)
                if (value.isNull())
                    document.remove(key);
                else
                    document.set(key, value);
            return Json(document).toUtf8();
        });
        api->requireUser(sender.userId);
        auto request = withoutWaiting(api->restRequest("POST", "tours" + query({{"account_id", filled(accountId)}})));
        request.body = content;
        request.mustNotArriveTwice = true;
        request.longest = slowLine;
        const auto answer = (co_await api->send(std::move(request))).json;
        if (answer[u"success"].isNull() && answer.isMap()) {
            if (answer[u"id"].text() == tour.id) co_return answer.map();
            throw ApiException("The web service did not store the tour");
        }
        const bool isConfirmed = answer.isMap(); // some servers do so with a word
        if (isConfirmed && !isReadBack) co_return JsonObject();
        co_return co_await readBack(tour, isConfirmed);
    } catch (const HttpFailure &failure) {
        ApiService::logApiError("createTour error", failure);
        logRefusedTour(failure);
        throw;
    } catch (const std::exception &failure) {
        ApiService::logApiError("createTour error", failure);
        throw;
    }
}

// A tour that isn't there has not been stored, whatever the web service said.
Task<JsonObject> TourApi::readBack(Tour tour, bool isConfirmed) {
    try {
        co_return co_await fetchFullTour(tour.id, shared(tour));
    } catch (const HttpFailure &failure) {
        if (!isConfirmed || failure.status() == noSuchTour) throw;
    } catch (const std::exception &) {
        if (!isConfirmed) throw;
    }
    co_return JsonObject();
}

Task<JsonObject> TourApi::fetchFullTour(QString tourId, Shared<Tour> like) {
    auto request = withoutWaiting(api->restRequest("GET", "tours/" + segment(tourId) + query({api->cacheBreaker()})));
    request.longest = slowLine;
    if (like) request.like = [like] { return like->toJson(); };
    return api->ask("fetchFullTour error", std::move(request), &tourIn);
}

Task<QList<Shared<Venue>>> TourApi::fetchProcessedTourData(QString tourId) {
    auto request = withoutWaiting(api->restRequest("GET", "tours/" + segment(tourId) + query({api->cacheBreaker()})));
    return api->ask("fetchProcessedTourData error", std::move(request), &venuesOfTour);
}

Task<QList<Shared<Venue>>> TourApi::fetchVenuesByArtists(QStringList artists) {
    const JsonObject body{{"artists", artists}, {"slugs", artists}};
    return api->ask("fetchVenuesByArtists error",
                    withoutWaiting(api->restRequest("POST", "get-venues-by-artists", body)), &venuesIn);
}

Task<> TourApi::deleteTour(QString tourId, Sender sender) {
    try {
        api->requireUser(sender.userId);
        const QString actingUserId = sender.actingUserId.value_or(api->session.actingUserId());
        co_await api->send(withoutWaiting(
            api->restRequest("DELETE", "tours/" + segment(tourId) + query({{"user_id", filled(actingUserId)}}))));
    } catch (const HttpFailure &failure) {
        const QString message = failure.json().isNull() ? failure.message() : failure.json().text();
        debugPrint("[API] deleteTour error: " + message);
        throw HttpFailure(failure.kind, "Server error: " + message, failure.request, failure.answer);
    } catch (const std::exception &failure) {
        ApiService::logApiError("deleteTour error", failure);
        throw;
    }
}

Task<> TourApi::deleteSavedVenue(QString tourId, QString venueKey) {
    const QByteArray path = "tours/" + segment(tourId) + "/venues/" + segment(venueKey);
    return api->tell("deleteSavedVenue error", withoutWaiting(api->restRequest("DELETE", path)));
}

Task<bool> TourApi::checkTourName(QString name) {
    auto request = withoutWaiting(api->restRequest(
        "GET", "tours/check-name" + query({{"name", name}, {"account_id", filled(api->session.actingUserId())}})));
    request.longest = std::chrono::seconds(3); // somebody waits to create the tour
    return api->ask("checkTourName error", std::move(request), &isNameTaken);
}

Task<> TourApi::syncArtistData(QString tourId, QString artist, Json::List gigRows) {
    return api->tell("syncArtistData error", api->restRequest("POST", "tours/" + segment(tourId) + "/artists/sync",
                                                              JsonObject{{"artist", artist}, {"rows", gigRows}}));
}
