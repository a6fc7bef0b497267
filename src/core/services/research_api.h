#pragma once
// What the language model knows of venues and tours.
#include "core/services/ai_api.h"
#include "core/values/records.h"

struct FoundCapacity;
struct FoundContact;
struct Venue;

struct BookingContact { // "N/A" for what was not found
    QString firstName, lastName, email, phone, website, linkedIn;
};

struct ContactPages { // of a venue
    Shared<Venue> venue;
    QStringList emails; // that stand there, in lower case
    QString text;
};

class ResearchApi : public QObject {
public:
    explicit ResearchApi(std::shared_ptr<ApiService> api) : ai(std::move(api)) {}

    // One request for all of them; "N/A" for what was not found. Page text about a venue goes by its key.
    Task<QList<FoundCapacity>> fetchCapacities(QList<Shared<Venue>> venues, QHash<QString, QString> searchContexts = {},
                                               std::stop_token stop = {});
    // The same for those venues alone that lack one.
    Task<QList<FoundCapacity>> enrichVenuesWithCapacities(QList<Shared<Venue>> venues, std::stop_token stop = {});

    // To whom a band should write, of those on each venue's pages; without an email where it's nobody. One request for all
    // of them. Venues that the model left out, or for which it made up an address, are missing.
    Task<QList<FoundContact>> chooseContacts(QList<ContactPages> venues, std::stop_token stop = {});

    Task<BookingContact> fetchBookingContact(Venue venue, QStringList failedEmails = {}, std::stop_token stop = {});
    Task<QStringList> generateTourCities(QStringList locations, std::optional<int> days = {},
                                         std::stop_token stop = {});

private:
    AiApi ai;
};
