#include "features/tours/domain/venue_rows.h"

namespace {

QString orEmpty(const std::optional<QString> &text) { return text.value_or(QString()); }

struct Column {
    QString name;
    QString (*valueOf)(const Venue &venue);
    bool researched = true; // tells what was found out about the venue, not which one it is
};

const QList<Column> columns{
    {"Venue", [](const Venue &venue) { return venue.venueName; }, false},
    {"Location", [](const Venue &venue) { return venue.location; }, false},
    {"Venue ID", [](const Venue &venue) { return venue.venueId; }, false},
    {"Capacity", [](const Venue &venue) { return orEmpty(venue.capacity); }},
    {"Address", [](const Venue &venue) { return orEmpty(venue.streetAddress); }},
    {"Latitude", [](const Venue &venue) { return orEmpty(venue.latitude); }},
    {"Longitude", [](const Venue &venue) { return orEmpty(venue.longitude); }},
    {"Contact First Name", [](const Venue &venue) { return orEmpty(venue.contactFirstName); }},
    {"Contact Last Name", [](const Venue &venue) { return orEmpty(venue.contactLastName); }},
    {"Contact Email", [](const Venue &venue) { return orEmpty(venue.contactEmail); }},
    {"Contact Phone", [](const Venue &venue) { return orEmpty(venue.contactPhone); }},
    {"Contact LinkedIn", [](const Venue &venue) { return orEmpty(venue.contactLinkedIn); }},
    {"Contact Status", [](const Venue &venue) { return orEmpty(venue.contactStatus); }},
    {"Contact Verification Status", [](const Venue &venue) { return venue.contactVerificationStatus; }},
    {"Contact Verification Attempts",
     [](const Venue &venue) { return QString::number(venue.contactVerificationAttempts); }},
    {"Failed Verification Emails", [](const Venue &venue) { return venue.failedVerificationEmails.join(';'); }},
    {"Alternative Emails", [](const Venue &venue) { return venue.alternativeEmails.join(';'); }},
    {"Event/Artist",
     [](const Venue &venue) { return venue.artists.isEmpty() ? "Discovered" : venue.artists.join('|'); }, false},
    {"Type", [](const Venue &venue) { return orEmpty(venue.venueType); }},
};

QString cell(const JsonObject &row, QStringView column) { return row[column].toString(); }
QStringList artistsOf(const JsonObject &row) { return cell(row, u"Event/Artist").split('|', Qt::SkipEmptyParts); }

bool teaches(const JsonObject &newer, const JsonObject &row) {
    const QString address = cell(newer, u"Contact Email");
    const bool newAddress = !address.isEmpty() && address != "not provided" && address != cell(row, u"Contact Email");
    const bool firstCapacity = !cell(newer, u"Capacity").isEmpty() && cell(row, u"Capacity").isEmpty();
    return newAddress || firstCapacity || artistsOf(newer).size() > artistsOf(row).size();
}

// An empty cell teaches nothing, and without an address its verification does not either.
JsonObject learned(JsonObject row, const JsonObject &newer) {
    const bool hasAddress = !cell(newer, u"Contact Email").isEmpty();
    for (const auto &[column, value] : newer) {
        const bool isNews = !value.toString().isEmpty() && (hasAddress || !column.startsWith("Contact Verification"));
        if (isNews || !row.contains(column)) row.set(column, value);
    }
    return row;
}

// A table is written with the columns of its first row.
void giveFirstRowAllColumns(QList<JsonObject> &rows) {
    JsonObject first = rows.first();
    for (const JsonObject &row : std::as_const(rows))
        for (const auto &member : row)
            if (!first.contains(member.key)) first.set(member.key, "");
    rows.first() = first;
}

} // namespace

JsonObject venueRow(const Venue &venue) {
    JsonObject row;
    for (const Column &column : columns) row.set(column.name, column.valueOf(venue));
    return row;
}

QString venueKeyOfRow(const JsonObject &row) {
    return Venue{.venueName = cell(row, u"Venue").trimmed(),
                 .location = cell(row, u"Location").trimmed(),
                 .venueId = cell(row, u"Venue ID").trimmed()}
        .key();
}

std::optional<QList<JsonObject>> rowsWithVenues(QList<JsonObject> rows, const QList<Shared<Venue>> &venues) {
    QHash<QString, qsizetype> places;
    for (qsizetype i = rows.size() - 1; i >= 0; --i) places.insert(venueKeyOfRow(rows[i]), i);
    bool changed = false;
    for (const auto &venue : venues) {
        JsonObject newer = venueRow(*venue);
        const auto place = places.constFind(venue->key());
        if (place == places.constEnd()) {
            places.insert(venue->key(), rows.size());
            rows.append(newer);
            changed = true;
            continue;
        }
        JsonObject &row = rows[*place];
        QStringList artists = artistsOf(row);
        for (const QString &artist : artistsOf(newer))
            if (!artists.contains(artist)) artists.append(artist);
        newer.set("Event/Artist", artists.join('|'));
        if (!teaches(newer, row)) continue;
        row = learned(row, newer);
        changed = true;
    }
    if (!changed) return {};
    giveFirstRowAllColumns(rows);
    return rows;
}

QList<JsonObject> enrichedRows(QList<JsonObject> rows, const VenuesByKey &known) {
    for (JsonObject &row : rows) {
        const auto venue = known.value(venueKeyOfRow(row));
        for (const Column &column : columns) {
            if (!column.researched) continue;
            const QString value = venue ? column.valueOf(*venue) : QString();
            const bool isList = column.name.endsWith("Emails");
            if (!value.isEmpty() || (venue && isList) || !row.contains(column.name)) row.set(column.name, value);
        }
    }
    return rows;
}

QList<JsonObject> rowsWithGigs(QList<JsonObject> found, const QList<JsonObject> &earlier, bool sawEveryPage) {
    if (sawEveryPage) return found;
    const auto showOf = [](const JsonObject &row) { // whatever else is known of it by now
        return QStringList{cell(row, u"Date"), cell(row, u"Event/Artist"), cell(row, u"Venue"), cell(row, u"Location")};
    };
    QSet<QStringList> seen;
    for (const JsonObject &row : std::as_const(found)) seen << showOf(row);
    for (const JsonObject &row : earlier)
        if (!seen.contains(showOf(row))) found << row;
    return found;
}

QString artistNameOfSlug(const QString &slug) {
    QString name = slug.split('-').mid(1).join(' ');
    bool inWord = false;
    for (QChar &c : name) {
        const bool isLetter = c.isLetterOrNumber() || c == '_';
        if (isLetter && !inWord) c = c.toUpper();
        inWord = isLetter;
    }
    return name;
}

QString artistTable(const QString &slug, const QStringList &slugs, const QStringList &tables) {
    static const QStringList ownTables{"discovery", "discovered_venues", "syncedvenues"};
    const QString name = artistNameOfSlug(slug).trimmed(), id = slug.section('-', 0, 0);
    if (name.isEmpty()) return id;
    const QString withId = name + " (" + id + ")";
    const auto hasName = [&name](const QString &other) {
        return artistNameOfSlug(other).trimmed().compare(name, Qt::CaseInsensitive) == 0;
    };
    const auto earlier = std::ranges::find_if(slugs, hasName);
    const bool isTaken = earlier != slugs.end() && *earlier != slug;
    return isTaken || tables.contains(withId) || ownTables.contains(name.toLower()) ? withId : name;
}
