#include "core/services/api_service.h"

#include "core/errors/api_exception.h"
#include "core/services/prompts.h"
#include "core/utils/date_format.h"
#include "features/tours/domain/tour.h"

namespace {

QString promptDate(const std::optional<DateTime> &date) {
    return date ? date->toIso().replace('T', ' ') : QString("null");
}

// "Name: ...", "Email: ..." of the tour's press contact, as far as it is known.
QStringList contactLines(const Tour &tour) {
    QStringList lines;
    for (const auto &[label, value] : {std::pair{"Name: ", tour.mediaContactName},
                                       {"Email: ", tour.mediaContactEmail},
                                       {"Phone: ", tour.mediaContactPhone},
                                       {"Website: ", tour.mediaContactWebsite},
                                       {"Address: ", tour.mediaContactAddress}})
        if (value && !value->trimmed().isEmpty()) lines << label + *value;
    return lines;
}

QString venueLines(const Tour &tour) {
    QStringList lines;
    for (const auto &venue : tour.savedVenues) lines << "- " + venue->venueName + ", " + venue->location;
    return lines.join('\n');
}

QString pressReleasePrompt(const QString &guidance, const QString &mode, const Shared<ItineraryItem> &show,
                           const Tour &tour, const DateTime &today) {
    const QStringList contact = contactLines(tour);
    QHash<QString, QString> values{
        {"artist", tour.artist},
        {"genre", tour.artistGenre.value_or("Not specified")},
        {"bio", tour.artistBio.value_or("Not provided.")},
        {"tour", tour.name},
        {"start", promptDate(tour.startDate)},
        {"end", promptDate(tour.endDate)},
        {"venues", venueLines(tour)},
        {"suffix", contact.isEmpty() ? "" : ", and Contact"},
        {"date", DateFormat("MMMM d, yyyy")(today)},
        {"contact", contact.isEmpty() ? prompts::noContactSection
                                      : (QStringList(prompts::contactSection) + contact).join("\n   ")},
        {"guidance", guidance.isEmpty() ? guidance : "Additional guidance from user: " + guidance}};
    if (mode == "specific" && show) {
        values["venue"] = show->venueName;
        values["location"] = show->locationName;
        values["day"] = promptDate(show->date);
        return fillIn(prompts::showPressRelease, values);
    }
    return fillIn(mode == "generic" ? prompts::pressReleaseTemplate : prompts::tourPressRelease, values);
}

// A refused prompt comes back without a text.
QString textOf(const AiAnswer &answer) {
    if (answer.content.isEmpty() && !answer.error.isNull()) throw ApiException(answer.error.text());
    return answer.content;
}

JsonObject objectIn(const AiAnswer &answer) {
    const auto decoded = ApiService::decodeJsonResponse(answer.content);
    if (!decoded || !decoded->isMap()) throw ApiException("The AI endpoint gave no JSON object");
    return decoded->map();
}

QString valueIn(const JsonObject &object, QStringView key) {
    const Json &value = object[key];
    if (!value.isNull() && !value.isText())
        throw ApiException("The AI endpoint gave " + key.toString() + " in another form");
    return value.toString("N/A");
}

QList<Shared<MediaOutlet>> outletsFrom(const Json::List &elements, const QString &location, const QString &source) {
    QList<Shared<MediaOutlet>> outlets;
    for (const auto &element : elements) {
        if (!element.isMap()) throw ApiException("The AI endpoint gave an outlet that is no object");
        JsonObject outlet = element.map();
        outlet.set("location", location);
        outlet.set("searchSource", source);
        outlets << shared(MediaOutlet::fromMap(outlet));
    }
    return outlets;
}

} // namespace

Task<std::optional<QString>> ApiService::generatePressRelease(QString guidance, QString mode,
                                                              Shared<ItineraryItem> show, Tour tour) {
    try {
        co_return textOf(co_await performAiRequest(pressReleasePrompt(guidance, mode, show, tour, clock->now())));
    } catch (const std::exception &failure) {
        logApiError("generatePressRelease", failure);
        co_return std::nullopt;
    }
}

Task<std::optional<QString>> ApiService::generateLegalDocument(QString documentType, JsonObject details) {
    QStringList lines;
    for (const auto &[key, value] : details) lines << "- " + key + ": " + value.text();
    try {
        co_return textOf(co_await performAiRequest(
            fillIn(prompts::legalDocument, {{"type", documentType}, {"details", lines.join('\n')}})));
    } catch (const std::exception &failure) {
        logApiError("generateLegalDocument", failure);
        co_return std::nullopt;
    }
}

Task<std::optional<QString>> ApiService::generateDocumentFromTemplate(JsonObject details, QString documentType) {
    return generateLegalDocument(documentType, details);
}

Task<std::optional<QString>> ApiService::generateShowDescription(QString artist, QString location, QString venueName) {
    try {
        const auto answer = co_await performAiRequest(
            fillIn(prompts::showDescription, {{"artist", artist}, {"location", location}, {"venue", venueName}}));
        co_return cleanJsonResponse(textOf(answer)).trimmed();
    } catch (const std::exception &failure) {
        logApiError("generateShowDescription", failure);
        co_return std::nullopt;
    }
}

Task<MediaContact> ApiService::fetchMediaContact(MediaOutlet outlet) {
    try {
        const auto found = objectIn(co_await performAiRequest(fillIn(
            prompts::mediaContact, {{"name", outlet.name}, {"type", outlet.type}, {"location", outlet.location}})));
        co_return MediaContact{valueIn(found, u"firstName"), valueIn(found, u"lastName"), valueIn(found, u"email")};
    } catch (const std::exception &failure) {
        logApiError("fetchMediaContact", failure);
        co_return MediaContact{"Error", "Error", "Error"};
    }
}

Task<QList<MediaGroup>> ApiService::fetchLocalMedia(QString location, QStringList scopes, QString searchSource) {
    try {
        const auto found = objectIn(co_await performAiRequest(
            fillIn(prompts::localMedia, {{"location", location}, {"scopes", scopes.join(", ")}})));
        QList<MediaGroup> groups;
        for (const auto &[name, outlets] : found)
            if (outlets.isList()) groups << MediaGroup{name, outletsFrom(outlets.list(), location, searchSource)};
        co_return groups;
    } catch (const std::exception &failure) {
        logApiError("fetchLocalMedia", failure);
        co_return {};
    }
}

Task<BookingContact> ApiService::fetchBookingContact(Venue venue, QStringList failedEmails) {
    const QString failed =
        failedEmails.isEmpty() ? "" : "DO NOT return any of these invalid/failed emails: " + failedEmails.join(", ");
    try {
        const auto found = objectIn(co_await performAiRequest(fillIn(
            prompts::bookingContact, {{"venue", venue.venueName}, {"location", venue.location}, {"failed", failed}})));
        co_return BookingContact{.firstName = valueIn(found, u"firstName"),
                                 .lastName = valueIn(found, u"lastName"),
                                 .email = valueIn(found, u"contactEmail"),
                                 .phone = valueIn(found, u"contactPhone"),
                                 .website = valueIn(found, u"website"),
                                 .linkedIn = valueIn(found, u"contactLinkedIn")};
    } catch (const std::exception &failure) {
        logApiError("fetchBookingContact", failure);
        co_return BookingContact{"Error", "Error", "Error", "Error", "Error", "Error"};
    }
}
