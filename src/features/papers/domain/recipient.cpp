#include "features/papers/domain/recipient.h"

#include "features/tours/domain/day_venues.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

namespace {

constexpr QLatin1String mediaDay("Media / Interview"); // an activity

QString knownOrEmpty(const std::optional<QString> &value) { return isKnown(value) ? value->trimmed() : QString(); }

QString contactOf(const auto &record) {
    return (knownOrEmpty(record.contactFirstName) + ' ' + knownOrEmpty(record.contactLastName)).trimmed();
}

// The days that each venue and each outlet has in the plan in use.
class PlannedDates {
public:
    explicit PlannedDates(const Tour &tour) {
        for (const auto &day : itineraryOf(tour)) {
            if (isShow(*day)) shows[nameAndPlace(day->venueName, day->locationName)] << day->date;
            if (day->activity == mediaDay) interviews[loose(day->venueName)] << day->date;
        }
    }
    QList<DateTime> of(const Venue &venue) const { return shows.value(nameAndPlace(venue.venueName, venue.location)); }
    QList<DateTime> of(const MediaOutlet &outlet) const { return interviews.value(loose(outlet.name)); }

private:
    QHash<QString, QList<DateTime>> shows, interviews;
};

Recipient recipientFor(const Venue &venue, const PlannedDates &dates) {
    return {.type = "venue",
            .id = venue.key(),
            .name = venue.venueName,
            .address = venue.location,
            .label = "Venue: " + venue.venueName + " (" + venue.location + ")",
            .firstName = personIn(venue.contactFirstName),
            .email = knownOrEmpty(venue.contactEmail),
            .formerEmails = venue.formerEmails.value_or(QStringList()),
            .dates = dates.of(venue),
            .contact = contactOf(venue),
            .phone = knownOrEmpty(venue.contactPhone),
            .street = knownOrEmpty(venue.streetAddress),
            .country = knownOrEmpty(venue.country)};
}

Recipient recipientFor(const MediaOutlet &outlet, const PlannedDates &dates) {
    return {.type = "media",
            .id = outlet.name,
            .name = outlet.name,
            .address = outlet.location,
            .label = "Media: " + outlet.name + " (" + outlet.type + ")",
            .firstName = personIn(outlet.contactFirstName),
            .email = knownOrEmpty(outlet.email),
            .dates = dates.of(outlet),
            .contact = contactOf(outlet)};
}

} // namespace

QString datesOf(const Recipient &recipient, const DateFormat &format) {
    QStringList dates;
    for (const DateTime &date : recipient.dates) dates << format(date);
    return dates.join(" and ");
}

QString Recipient::key() const { return isManual() ? manualEntry : type + "-" + id; }

Recipients offeredRecipients(const Tour &tour) {
    const PlannedDates dates(tour);
    Recipients offered{{.label = "Manual Entry"}};
    QSet<QString> keys;
    const auto offer = [&](const auto &record) {
        if (dates.of(record).isEmpty()) return;
        const Recipient recipient = recipientFor(record, dates);
        if (keys.contains(recipient.key())) return;
        keys << recipient.key();
        offered << recipient;
    };
    const DayVenues halls(tour);
    for (const auto &venue : tour.savedVenues)
        if (halls.hallOf(*venue) == venue->key())
            offer(*venue); // else it would get one paper for each time it is saved
    for (const auto &outlet : tour.savedMedia) offer(*outlet);
    return offered;
}

std::optional<Recipient> recipientOf(const Tour &tour, const std::optional<QString> &clientType,
                                     const std::optional<QString> &clientId) {
    const auto find = [&](const auto &records, auto id) -> std::optional<Recipient> {
        for (const auto &record : records)
            if (id(*record) == clientId) return recipientFor(*record, PlannedDates(tour));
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

QHash<QString, QString> recipientEmails(const Tour &tour) {
    QHash<QString, QString> emails;
    const auto add = [&emails](const QString &key, const std::optional<QString> &email) {
        if (isKnown(email) && !emails.contains(key)) emails.insert(key, email->trimmed());
    };
    for (const auto &venue : tour.savedVenues) add("venue-" + venue->key(), venue->contactEmail);
    for (const auto &outlet : tour.savedMedia) add("media-" + outlet->name, outlet->email);
    return emails;
}

bool mayChoose(const QString &key, const QStringList &chosen) {
    return chosen.isEmpty() || chosen.contains(key) || (key != manualEntry && !chosen.contains(manualEntry));
}
