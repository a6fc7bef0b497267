#pragma once
// The tables in a tour's data folder: one row for each mention of a venue. Some were written by the research, some by
// older versions, so their columns differ.
#include "core/values/records.h"

struct Venue;

using VenuesByKey = QHash<QString, Shared<Venue>>;

JsonObject venueRow(const Venue &venue);

// The table of venues that others have found. A row is no mention there, but tells how many there are.
QList<JsonObject> listedRows(const QList<Shared<Venue>> &venues);
inline constexpr QStringView mentionsColumn = u"Mentions";

Venue venueOfRow(const JsonObject &row);
QStringList artistsOfRow(const JsonObject &row);
QString venueKeyOfRow(const JsonObject &row); // as Venue::key()

// The table with these venues in it, or nothing when it holds all of that already. A known venue's row learns from the
// venue when that brings another address or artist, or the first capacity; where venues are listed, the number of their
// mentions as well.
enum class TableOf { Mentions, ListedVenues };
std::optional<QList<JsonObject>> rowsWithVenues(QList<JsonObject> rows, const QList<Shared<Venue>> &venues,
                                                TableOf kind = TableOf::Mentions);

// The table with what is known of its venues by now.
QList<JsonObject> enrichedRows(QList<JsonObject> rows, const VenuesByKey &known);

// The table with the shows that research found of an artist. Earlier ones stay when it didn't see every page.
QList<JsonObject> rowsWithGigs(QList<JsonObject> found, const QList<JsonObject> &earlier, bool sawEveryPage);

// "12345-the-night-owls" is The Night Owls; "12345-" has no name and is called by the site's number.
QString artistNameOfSlug(const QString &slug);

// The table of an artist's shows bears the artist's name, without its ending. When another one of the tour's artists or
// tables has that name, the site's number follows: "The Night Owls (12345)".
//     slugs: of the tour's artists; tables: the names of those that are there
QString artistTable(const QString &slug, const QStringList &slugs, const QStringList &tables);
