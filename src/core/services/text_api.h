#pragma once
// Texts that the language model writes, and the media to send them to.
#include "core/services/ai_api.h"
#include "core/values/records.h"

struct ItineraryItem;
struct MediaOutlet;
struct Tour;

struct MediaContact { // "N/A" for what was not found
    QString firstName, lastName, email;
};

struct MediaQuery {
    QString location;
    QStringList scopes;
    QString searchSource; // what the outlets are listed under
    QString radius = {};  // around the location, such as "50 km"; nothing: only there
};

struct MediaGroup {
    QString name; // "Newspapers"
    QList<Shared<MediaOutlet>> outlets;
};

class TextApi : public QObject {
public:
    explicit TextApi(std::shared_ptr<ApiService> api) : clock(api->clock), ai(std::move(api)) {}

    // Of a show when the mode is "specific", a template when it is "generic", else of the whole tour.
    Task<QString> generatePressRelease(QString guidance, QString mode, Shared<ItineraryItem> show, Tour tour,
                                       std::stop_token stop = {});
    Task<QString> generateLegalDocument(QString documentType, JsonObject details, std::stop_token stop = {});
    Task<QString> generateDocumentFromTemplate(JsonObject details, QString documentType, std::stop_token stop = {});
    Task<QString> generateShowDescription(QString artist, QString location, QString venueName,
                                          std::stop_token stop = {});
    Task<MediaContact> fetchMediaContact(MediaOutlet outlet, std::stop_token stop = {});
    Task<QList<MediaGroup>> fetchLocalMedia(MediaQuery query, std::stop_token stop = {});

private:
    const std::shared_ptr<Clock> clock;
    AiApi ai;
};
