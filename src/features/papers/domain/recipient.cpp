#include "features/papers/domain/recipient.h"

#include "features/tours/domain/booked_shows.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

namespace {

constexpr QLatin1String mediaDay("Media / Interview"); // an activity

QString knownOrEmpty(const std::optional<QString> &value) { return isKnown(value) ? value->trimmed() : QString(); }

Recipient recipientFor(const Venue &venue) {
    return {.type = "venue",
            .id = venue.key(),
            .name = venue.venueName,
            .address = venue.location,
            .label = "Venue: " + venue.venueName + " (" + venue.location + ")",
            .firstName = knownOrEmpty(venue.contactFirstName),
            .email = knownOrEmpty(venue.contactEmail)};
}

Recipient recipientFor(const MediaOutlet &outlet) {
    return {.type = "media",
            .id = outlet.name,
            .name = outlet.name,
            .address = outlet.location,
            .label = "Media: " + outlet.name + " (" + outlet.type + ")",
            .firstName = knownOrEmpty(outlet.contactFirstName),
            .email = knownOrEmpty(outlet.email)};
}

} // namespace

QString Recipient::key() const { return isManual() ? manualEntry : type + "-" + id; }

Recipients offeredRecipients(const Tour &tour) {
    Recipients offered{{.label = "Manual Entry"}};
    QSet<QString> shows, interviews, keys;
    for (const auto &day : itineraryOf(tour)) {
        if (isShow(*day)) shows << nameAndPlace(day->venueName, day->locationName);
        if (day->activity == mediaDay) interviews << loose(day->venueName);
    }
    const auto offer = [&](const Recipient &recipient) {
        if (keys.contains(recipient.key())) return;
        keys << recipient.key();
        offered << recipient;
    };
    for (const auto &venue : tour.savedVenues)
        if (shows.contains(nameAndPlace(venue->venueName, venue->location))) offer(recipientFor(*venue));
    for (const auto &outlet : tour.savedMedia)
        if (interviews.contains(loose(outlet->name))) offer(recipientFor(*outlet));
    return offered;
}

std::optional<Recipient> recipientOf(const Tour &tour, const std::optional<QString> &clientType,
                                     const std::optional<QString> &clientId) {
    const auto find = [&clientId](const auto &records, auto id) -> std::optional<Recipient> {
        for (const auto &record : records)
            if (id(*record) == clientId) return recipientFor(*record);
        return {};
    };
    if (clientType == "venue") return find(tour.savedVenues, [](const Venue &venue) { return venue.key(); });
    if (clientType == "media") return find(tour.savedMedia, [](const MediaOutlet &outlet) { return outlet.name; });
    return {};
}

std::optional<Recipient> recipientWithKey(const Tour &tour, const QString &key) {
    if (key == manualEntry) return offeredRecipients({}).first();
    for (const QString type : {"venue", "media"})
        if (key.startsWith(type + "-")) return recipientOf(tour, type, key.mid(type.size() + 1));
    return {};
}

bool mayChoose(const QString &key, const QStringList &chosen) {
    return chosen.isEmpty() || chosen.contains(key) || (key != manualEntry && !chosen.contains(manualEntry));
}
