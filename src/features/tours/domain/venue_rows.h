#pragma once
// The tables in a tour's data folder: one row for each mention of a venue. Some were written by the research, some by
// older versions, so their columns differ.
#include "features/tours/domain/venue.h"

using VenuesByKey = QHash<QString, Shared<Venue>>;

JsonObject venueRow(const Venue &venue);
QString venueKeyOfRow(const JsonObject &row); // as Venue::key()

// The table with these venues in it, or nothing when it holds all of that already. A known venue's row learns from the
// venue when that brings another address or artist, or the first capacity.
std::optional<QList<JsonObject>> rowsWithVenues(QList<JsonObject> rows, const QList<Shared<Venue>> &venues);

// The table with what is known of its venues by now.
QList<JsonObject> enrichedRows(QList<JsonObject> rows, const VenuesByKey &known);

// "12345-the-night-owls" is The Night Owls; the table of an artist's gigs bears that name.
QString artistNameOfSlug(const QString &slug);
