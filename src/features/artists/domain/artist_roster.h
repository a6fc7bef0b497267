#pragma once
// The rules by which a user keeps artists.
#include "core/values/records.h"
#include "features/artists/domain/artist.h"

const QStringList &artistGenres();

QString initialOf(const Artist &artist); // in place of a picture

// Why an artist can't be saved under this name; empty when he can.
QString artistNameProblem(const Artist &artist, const QList<Shared<Artist>> &artists);

// Each artist once. One that was renamed is still offered under the old name, too, for the tours that have it.
struct ArtistRoster {
    QList<Shared<Artist>> active, archived;
};
ArtistRoster rosterOf(const QList<Shared<Artist>> &artists);
