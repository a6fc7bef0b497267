#include "core/services/api_service.h"

#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"

namespace {

// The web service's own names of countries, each once.
QStringList countryNames(const QStringList &countries) {
    static const QHash<QString, QString> known{
        {"United States", "USA"}, {"Great Britain", "United Kingdom"}, {"Republic of Ireland", "Ireland"}};
    QStringList names;
    for (const auto &country : countries) names << known.value(country, country);
    names.removeDuplicates();
    return names;
}

std::optional<QString> countriesIn(const QStringList &countries) { return filled(countryNames(countries).join(',')); }

QStringList textsIn(const HttpAnswer &answer) {
    QStringList texts;
    if (answer.status != 200) return texts;
    for (const auto &element : answer.json.list()) texts << element.text();
    return texts;
}

QList<Shared<Venue>> venuesIn(const Json::List &maps) {
    QList<Shared<Venue>> venues;
    for (const auto &map : maps) venues << shared(Venue::fromMap(map));
    return venues;
}

bool succeeded(const HttpAnswer &answer) { return answer.status == 200 && answer.json[u"success"] == Json(true); }

Json whatWasLearned(const Venue &venue) {
    JsonObject learned{{"venue_id", venue.venueId}, {"name", venue.venueName}, {"location", venue.location}};
    const std::pair<const char *, std::optional<QString>> fields[]{{"capacity", venue.capacity},
                                                                   {"email", venue.contactEmail},
                                                                   {"phone_number", venue.contactPhone},
                                                                   {"website", venue.website},
                                                                   {"facebook_url", venue.facebookUrl},
                                                                   {"instagram_url", venue.instagramUrl},
                                                                   {"x_url", venue.xUrl},
                                                                   {"about", venue.about}};
    // Everybody gets what is sent here: a failed lookup is nothing to tell.
    for (const auto &[key, value] : fields)
        if (value && !value->isEmpty() && *value != "Error") learned.set(key, *value);
    return learned;
}

} // namespace

Task<QStringList> ApiService::searchLocations(QString text, QStringList countries) {
    try {
        co_return textsIn(co_await send(
            restRequest("GET", "locations/search" + query({{"q", text}, {"countries", countriesIn(countries)}}))));
    } catch (const std::exception &failure) {
        logApiError("searchLocations", failure);
        co_return {};
    }
}

Task<QStringList> ApiService::searchCountries(QString text) {
    try {
        co_return textsIn(co_await send(restRequest("GET", "countries/search" + query({{"q", text}}))));
    } catch (const std::exception &failure) {
        logApiError("searchCountries", failure);
        co_return {};
    }
}

Task<QStringList> ApiService::fetchVenueTypes(QStringList countries) {
    QByteArrayList encoded; // the commas between them are not
    for (const auto &country : countryNames(countries)) encoded << QUrl::toPercentEncoding(country);
    try {
        const auto answer = co_await send(restRequest("GET", "venue-types?countries=" + encoded.join(',')));
        for (const auto &type : answer.json.list())
            if (!type.isText()) throw ApiException("A venue type is no text");
        co_return textsIn(answer);
    } catch (const std::exception &failure) {
        debugPrint("[API] Error fetching venue types: " + QString::fromUtf8(failure.what()));
        co_return {};
    }
}

Task<QList<Shared<Venue>>> ApiService::searchVenuesInCity(QString location, QStringList countries) {
    const QString quoted = '"' + location + '"';
    try {
        const auto request = restRequest(
            "GET", "venues/search" +
                       query({{"location", location}, {"per_page", "1000"}, {"countries", countriesIn(countries)}}));
        debugPrint("[API] searchVenuesInCity: querying " + quoted + " → " + request.url.toEncoded());
        const auto answer = co_await send(request);
        const Json &data = answer.json[u"data"];
        if (!succeeded(answer) || !(data.isNull() || data.isList())) {
            debugPrint(QString("[API] searchVenuesInCity: unexpected response for %1: status=%2, data=%3")
                           .arg(quoted)
                           .arg(answer.status)
                           .arg(answer.json.text()));
            co_return {};
        }
        QList<Shared<Venue>> venues;
        for (const auto &map : data.list()) {
            Venue venue = Venue::fromMap(map);
            venue.artists = {"City Search"};
            venues << shared(std::move(venue));
        }
        debugPrint("[API] searchVenuesInCity: found " + QString::number(venues.size()) + " venues for " + quoted);
        co_return venues;
    } catch (const std::exception &failure) {
        debugPrint("[API] searchVenuesInCity error for " + quoted + ": " + QString::fromUtf8(failure.what()));
        co_return {};
    }
}

Task<QList<Shared<Venue>>> ApiService::fetchVenuesByArtists(QStringList artists) {
    try {
        const auto answer = co_await send(
            restRequest("POST", "get-venues-by-artists", JsonObject{{"artists", artists}, {"slugs", artists}}));
        co_return answer.status == 200 ? venuesIn(answer.json.list()) : QList<Shared<Venue>>();
    } catch (const std::exception &failure) {
        logApiError("fetchVenuesByArtists", failure);
        co_return {};
    }
}

Task<Shared<Venue>> ApiService::fetchVenueContactInfo(QString venueId) {
    try {
        const auto answer = co_await send(restRequest("GET", "venues/" + segment(venueId) + "/contact-info"));
        if (!succeeded(answer) || answer.json[u"data"].map().isEmpty()) co_return nullptr;
        Venue venue = Venue::fromMap(answer.json[u"data"]);
        venue.venueId = venueId;
        co_return shared(std::move(venue));
    } catch (const std::exception &failure) {
        debugPrint("[API] fetchVenueContactInfo error for \"" + venueId + "\": " + QString::fromUtf8(failure.what()));
        co_return nullptr;
    }
}

Task<QList<Shared<Venue>>> ApiService::enrichVenuesWithContacts(QList<Shared<Venue>> venues) {
    try {
        Json::List sent;
        for (const auto &venue : venues) sent << venue->toMap();
        const auto answer = co_await send(restRequest("POST", "venues/enrich", JsonObject{{"venues", sent}}));
        co_return answer.status == 200 && answer.json.isList() ? venuesIn(answer.json.list()) : venues;
    } catch (const std::exception &failure) {
        logApiError("enrichVenuesWithContacts", failure);
        co_return venues;
    }
}

Task<JsonObject> ApiService::verifyEmails(QStringList emails) {
    try {
        auto request = restRequest("POST", "verify-emails", JsonObject{{"emails", emails}});
        request.accepts = [](int status) { return isSuccess(status) || status == 404; }; // not every server has it
        const auto answer = co_await send(std::move(request));
        co_return answer.status == 200 ? answer.json.map() : JsonObject();
    } catch (const std::exception &failure) {
        logApiError("verifyEmails", failure);
        co_return {};
    }
}

Task<JsonObject> ApiService::fetchVenueScores(QStringList venueIds) {
    try {
        const auto answer = co_await send(restRequest("POST", "venues/scores", JsonObject{{"venue_ids", venueIds}}));
        if (succeeded(answer)) co_return answer.json[u"scores"].map();
        debugPrint(
            QString("[API] fetchVenueScores failed. Status: %1, Data: %2").arg(answer.status).arg(answer.json.text()));
    } catch (const std::exception &failure) {
        logApiError("fetchVenueScores", failure);
    }
    co_return {};
}

Task<> ApiService::updateGlobalVenue(Venue venue) {
    (void)co_await isDone("updateGlobalVenue",
                          restRequest("POST", "global-cache/" + segment(venue.venueId), whatWasLearned(venue)));
}

Task<bool> ApiService::deleteSavedVenue(QString tourId, QString venueKey) {
    return isDone("deleteSavedVenue",
                  withoutWaiting(restRequest("DELETE", "tours/" + segment(tourId) + "/venues/" + segment(venueKey))));
}
