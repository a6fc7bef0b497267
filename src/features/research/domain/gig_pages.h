#pragma once
// What the gig-listing site's pages say of artists: who is found by a name, which shows an artist has played, and who is
// like them. A page that doesn't hold what is looked for gives nothing.
#include "core/values/json.h"
#include "features/artists/domain/artist.h"

QList<ArtistSearchResult> artistsFound(const QString &html);

int gigPageCount(const QString &html); // of an artist's past shows; 0 when there are none

// One page of past shows, each as a row of the artist's table. None when it is no such page.
std::optional<QList<JsonObject>> gigRows(const QString &html);

QStringList similarArtistSlugs(const QString &html, const QString &ownSlug);
