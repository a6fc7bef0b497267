#include "core/services/api_service.h"

#include "core/errors/api_exception.h"
#include "core/log/debug_print.h"
#include "core/services/prompts.h"

namespace {

constexpr int longestContext = 5000;

Json askedVenue(const Venue &venue, const QHash<QString, QString> &searchContexts) {
    JsonObject asked{{"venue", venue.venueName}, {"location", venue.location}, {"id", venue.key()}};
    const auto context = searchContexts.find(venue.key());
    if (context != searchContexts.end()) asked.set("search_context", context->left(longestContext));
    return asked;
}

Json::List capacitiesIn(const AiAnswer &answer) {
    const auto decoded = ApiService::decodeJsonResponse(answer.content);
    if (!decoded) throw ApiException("The AI endpoint gave no JSON");
    const Json &venues = (*decoded)[u"venues"];
    const auto found =
        decoded->isList() ? decoded->list() : (venues.isNull() ? (*decoded)[u"capacities"] : venues).list();
    for (const auto &element : found)
        if (!element.isMap()) throw ApiException("The AI endpoint gave a capacity that is no object");
    return found;
}

FoundCapacity capacityOf(const Venue &venue, const Json::List &answers) {
    for (const auto &answer : answers) {
        if (answer[u"id"] != Json(venue.key())) continue;
        const Json &capacity = answer[u"capacity"];
        return {venue.key(), capacity.isNull() ? "N/A" : capacity.text(), answer[u"used_context"] == Json(true)};
    }
    return {venue.key(), "N/A", false};
}

// A failed lookup is not repeated here.
bool lacksCapacity(const Venue &venue) {
    const QString capacity = venue.capacity.value_or(QString());
    return capacity.trimmed().isEmpty() || capacity == "Not provided" || capacity == "N/A";
}

// The list itself, or the first one in the object.
Json listIn(const Json &answer) {
    if (answer.isList()) return answer;
    for (const auto &[key, value] : answer.map())
        if (value.isList()) return value;
    throw ApiException("Unexpected AI response format for tour cities.");
}

QStringList citiesIn(const AiAnswer &answer) {
    if (answer.content.isEmpty()) throw ApiException("AI returned an empty response for tour cities.");
    QStringList names;
    for (const auto &city : listIn(ApiService::decodeJsonResponse(answer.content).value_or(Json())).list())
        names << city.text();
    return names;
}

} // namespace

Task<QList<FoundCapacity>> ApiService::fetchCapacities(QList<Shared<Venue>> venues,
                                                       QHash<QString, QString> searchContexts) {
    QList<FoundCapacity> found;
    if (venues.isEmpty()) co_return found;
    try {
        Json::List asked;
        for (const auto &venue : venues) asked << askedVenue(*venue, searchContexts);
        const QString json = QString::fromUtf8(Json(asked).toUtf8());
        const auto answers = capacitiesIn(co_await performAiRequest(fillIn(prompts::capacities, {{"venues", json}})));
        for (const auto &venue : venues) found << capacityOf(*venue, answers);
    } catch (const std::exception &failure) {
        logApiError("fetchCapacities", failure);
        found.clear();
        for (const auto &venue : venues) found << FoundCapacity{venue->key(), "Error", false};
    }
    co_return found;
}

Task<QList<FoundCapacity>> ApiService::enrichVenuesWithCapacities(QList<Shared<Venue>> venues) {
    QList<Shared<Venue>> lacking = venues;
    lacking.removeIf([](const Shared<Venue> &venue) { return !lacksCapacity(*venue); });
    if (lacking.isEmpty()) {
        debugPrint(QString("[API] enrichVenuesWithCapacities: all %1 venues already have capacity from DB, skipping AI "
                           "lookup.")
                       .arg(venues.size()));
        co_return {};
    }
    debugPrint(QString("[API] enrichVenuesWithCapacities: %1 venues have DB capacity, %2 need AI lookup.")
                   .arg(venues.size() - lacking.size())
                   .arg(lacking.size()));
    co_return co_await fetchCapacities(lacking);
}

Task<QStringList> ApiService::generateTourCities(QStringList locations, std::optional<int> days) {
    const QString length = days ? fillIn(prompts::tourLength, {{"days", QString::number(*days)}}) : QString();
    try {
        co_return citiesIn(co_await performAiRequest(fillIn(
            prompts::tourCities, {{"length", length}, {"locations", QString::fromUtf8(Json(locations).toUtf8())}})));
    } catch (const AiServiceUnavailableException &) {
        throw;
    } catch (const std::exception &failure) {
        logApiError("generateTourCities", failure);
        throw;
    }
}
