#include "features/venues/domain/exported_venues.h"

#include "core/values/csv.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"
#include "features/venues/domain/venue_facts.h"

namespace {

QString known(const std::optional<QString> &value, const QString &otherwise) {
    return isKnown(value) ? *value : otherwise;
}

bool looksLikeFormula(const QString &cell) {
    bool isNumber = false;
    (void)cell.toDouble(&isNumber);
    return cell.size() > 1 && QStringView(u"=+-@\t\r").contains(cell.front()) && !isNumber;
}

// Names come from web pages. A spreadsheet program would run one such as "=HYPERLINK(...)"; behind an apostrophe it is
// text.
QString harmless(const QString &cell) { return looksLikeFormula(cell) ? "'" + cell : cell; }

} // namespace

QString withoutGuard(const QString &cell) {
    return cell.startsWith('\'') && looksLikeFormula(cell.mid(1)) ? cell.mid(1) : cell;
}

QString venuesAsCsv(const QList<Shared<Venue>> &venues, const QList<Shared<Venue>> &saved,
                    const QSet<QString> &keysWithoutCapacity) {
    const QSet<QString> savedKeys = keysOf(saved);
    QList<JsonObject> rows;
    rows.reserve(venues.size());
    for (const auto &venue : venues) {
        const QString key = venue->key(), type = venue->venueType.value_or(QString());
        rows << JsonObject{
            {"Venue", harmless(venue->venueName)},
            {"Location", harmless(venue->location)},
            {"Venue Type", type.trimmed().isEmpty() ? "Unknown" : harmless(type)},
            {"Mentions", venue->mentionCount},
            {"Score", shownScore(*venue)},
            {"Tier", harmless(venue->venueTier.value_or("-"))},
            {"Latitude", harmless(known(venue->latitude, "Not Found"))},
            {"Longitude", harmless(known(venue->longitude, "Not Found"))},
            {"Capacities", harmless(known(venue->capacity, keysWithoutCapacity.contains(key) ? "Not Found" : ""))},
            {"Actions", savedKeys.contains(key) ? "Added" : ""}};
    }
    return QChar(QChar::ByteOrderMark) + csvText(rows); // else Excel shows "KÃ¶ln"
}
