#include "core/services/research_api.h"

#include "core/log/debug_print.h"
#include "core/services/prompts.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

namespace {

constexpr int longestContext = 5000;

Json askedVenue(const Venue &venue, const QHash<QString, QString> &searchContexts) {
    JsonObject asked{{"venue", venue.venueName}, {"location", venue.location}, {"id", venue.key()}};
    const auto context = searchContexts.find(venue.key());
    if (context != searchContexts.end()) asked.set("search_context", context->left(longestContext));
    return asked;
}

Json::List venuesIn(const QString &answer) {
    const auto decoded = decodeJsonResponse(answer);
    if (!decoded) throw ApiException("The AI endpoint gave no JSON");
    const auto listIn = [](const Json &map) { return (map[u"venues"].isNull() ? map[u"capacities"] : map[u"venues"]); };
    const bool isWrapped = decoded->list().size() == 1 && listIn(decoded->list().first()).isList();
    const Json &whole = isWrapped ? decoded->list().first() : *decoded;
    const auto found = (whole.isList() ? whole : listIn(whole)).list();
    for (const auto &element : found)
        if (!element.isMap()) throw ApiException("The AI endpoint gave a venue that is no object");
    return found;
}

FoundCapacity capacityOf(const Venue &venue, const Json::List &answers) {
    for (const auto &answer : answers) {
        if (answer[u"id"] != Json(venue.key())) continue;
        const Json &capacity = answer[u"capacity"];
        static const QRegularExpression number("[1-9]"); // "Unknown" is none
        const bool isCapacity = (capacity.isText() || capacity.isNumber()) && capacity.text().contains(number);
        return {venue.key(), isCapacity ? capacity.text() : "N/A", isCapacity && answer[u"used_context"] == Json(true)};
    }
    return {venue.key(), "N/A", false};
}

// A failed lookup is not repeated here.
bool lacksCapacity(const Venue &venue) { return !isKnown(venue.capacity) && venue.capacity != "Error"; }

// What the model makes up doesn't count. It may write a number with the code of the country.
std::optional<FoundContact> contactOn(const ContactPages &pages, const JsonObject &answer) {
    static const QRegularExpression others("[^0-9]");
    FoundContact found{.venueKey = pages.venue->key()};
    const QString phone = textInResponse(answer, u"phone"), end = QString(phone).remove(others).right(7);
    if (!end.isEmpty() && QString(pages.text).remove(others).contains(end)) found.phone = phone;

    const QString email = emailInResponse(answer, u"email").toLower();
    if (email == "n/a") return found; // some only want to be called
    if (!pages.emails.contains(email)) return {};
    found.email = email;
    const auto [firstName, lastName] = personInResponse(answer);
    if (pages.text.contains(firstName)) found.firstName = firstName;
    if (pages.text.contains(lastName)) found.lastName = lastName;
    return found;
}

BookingContact contactIn(const QString &answer, const QStringList &failedEmails) {
    const JsonObject found = objectInResponse(answer);
    const auto [firstName, lastName] = personInResponse(found);
    return {.firstName = firstName,
            .lastName = lastName,
            .email = emailInResponse(found, u"contactEmail", failedEmails),
            .phone = textInResponse(found, u"contactPhone"),
            .website = textInResponse(found, u"website"),
            .linkedIn = textInResponse(found, u"contactLinkedIn")};
}

// The list itself, or the first one in the object.
Json listIn(const Json &answer) {
    if (answer.isList()) return answer;
    for (const auto &[key, value] : answer.map())
        if (value.isList()) return value;
    throw ApiException("Unexpected AI response format for tour cities.");
}

QStringList citiesIn(const QString &answer) {
    if (answer.isEmpty()) throw ApiException("AI returned an empty response for tour cities.");
    QStringList names;
    for (const auto &city : listIn(decodeJsonResponse(answer).value_or(Json())).list()) names << city.text();
    return names;
}

} // namespace

Task<QList<FoundCapacity>> ResearchApi::fetchCapacities(QList<Shared<Venue>> venues,
                                                        QHash<QString, QString> searchContexts, std::stop_token stop) {
    if (venues.isEmpty()) co_return {};
    Json::List asked;
    for (const auto &venue : venues) asked << askedVenue(*venue, searchContexts);
    const QString prompt = fillIn(prompts::capacities, {{"venues", QString::fromUtf8(Json(asked).toUtf8())}});
    co_return co_await ai.ask("fetchCapacities error", prompt, stop, [venues](const QString &answer) {
        const auto answers = venuesIn(answer);
        QList<FoundCapacity> found;
        for (const auto &venue : venues) found << capacityOf(*venue, answers);
        return found;
    });
}

Task<QList<FoundCapacity>> ResearchApi::enrichVenuesWithCapacities(QList<Shared<Venue>> venues, std::stop_token stop) {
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
    co_return co_await fetchCapacities(lacking, {}, stop);
}

Task<QList<FoundContact>> ResearchApi::chooseContacts(QList<ContactPages> venues, std::stop_token stop) {
    Json::List asked;
    for (const auto &[venue, emails, text] : venues)
        asked << JsonObject{{"venue", venue->venueName},
                            {"location", venue->location},
                            {"id", venue->key()},
                            {"emails", emails},
                            {"search_context", text}};
    const QString prompt = fillIn(prompts::bandContacts, {{"venues", QString::fromUtf8(Json(asked).toUtf8())}});
    return ai.ask("chooseContacts error", prompt, stop, [venues](const QString &answer) {
        QList<FoundContact> found;
        const auto answers = venuesIn(answer);
        if (answers.isEmpty()) throw ApiException("The AI endpoint chose no contacts");
        for (const ContactPages &pages : venues) {
            const auto isIts = [&pages](const Json &each) { return each[u"id"] == Json(pages.venue->key()); };
            const auto its = std::ranges::find_if(answers, isIts);
            const auto contact = its == answers.end() ? std::nullopt : contactOn(pages, its->map());
            if (contact) found << *contact;
        }
        return found;
    });
}

Task<BookingContact> ResearchApi::fetchBookingContact(Venue venue, QStringList failedEmails, std::stop_token stop) {
    const QString failed =
        failedEmails.isEmpty() ? "" : "DO NOT return any of these invalid/failed emails: " + failedEmails.join(", ");
    const QString prompt =
        fillIn(prompts::bookingContact, {{"venue", venue.venueName}, {"location", venue.location}, {"failed", failed}});
    return ai.ask("fetchBookingContact error", prompt, stop,
                  [failedEmails](const QString &answer) { return contactIn(answer, failedEmails); });
}

Task<QStringList> ResearchApi::generateTourCities(QStringList locations, std::optional<int> days,
                                                  std::stop_token stop) {
    const QString length = days ? fillIn(prompts::tourLength, {{"days", QString::number(*days)}}) : QString();
    const QString prompt =
        fillIn(prompts::tourCities, {{"length", length}, {"locations", QString::fromUtf8(Json(locations).toUtf8())}});
    return ai.ask("generateTourCities error", prompt, stop, &citiesIn);
}
