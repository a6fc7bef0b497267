#pragma once
#include "core/values/ids.h"
#include "core/values/json.h"

struct Artist {
    QString id = randomUuid();
    QString name;
    std::optional<QString> genre;
    std::optional<QString> imageUrl;
    std::optional<QString> bio;
    std::optional<QString> color; // in lists
    bool isArchived = false;
    JsonObject others;

    static Artist fromMap(const Json &map);
    JsonObject toMap() const;
    QString toString() const;

    // The same artist, whatever else was changed.
    bool operator==(const Artist &other) const { return id == other.id; }
};
inline size_t qHash(const Artist &artist, size_t seed = 0) { return qHash(artist.id, seed); }

// An artist found on the gig-listing site.
struct ArtistSearchResult {
    QString name;
    qint64 dataId = 0; // the site's number for the artist
    std::optional<QString> imageUrl;

    QString slug() const; // 42-the-band: how the site names the artist's page
    bool operator==(const ArtistSearchResult &) const = default;
};
