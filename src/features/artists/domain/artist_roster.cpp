#include "features/artists/domain/artist_roster.h"

#include <QSet>

namespace {

bool isSameName(const QString &a, const QString &b) { return a.toLower() == b.toLower(); }

} // namespace

const QStringList &artistGenres() {
    static const QStringList genres{
        "Alternative", "Blues", "Country",  "Dance/Electronic", "Folk", "Hip-Hop/Rap",       "Indie", "Jazz", "Metal",
        "Pop",         "Punk",  "R&B/Soul", "Reggae",           "Rock", "Singer-Songwriter", "Other"};
    return genres;
}

QString initialOf(const Artist &artist) {
    if (artist.name.isEmpty()) return "?";
    return artist.name.left(artist.name.front().isHighSurrogate() ? 2 : 1).toUpper();
}

QString artistNameProblem(const Artist &artist, const QList<Shared<Artist>> &artists) {
    const QString name = artist.name.trimmed();
    if (name.isEmpty()) return "Name is required";
    for (const auto &other : artists)
        if (other->id != artist.id && isSameName(other->name, name)) return "An artist with this name already exists";
    return {};
}

ArtistRoster rosterOf(const QList<Shared<Artist>> &artists) {
    ArtistRoster roster;
    QSet<QString> known;
    for (const auto &artist : artists) {
        if (known.contains(artist->id)) continue;
        known << artist->id;
        (artist->isArchived ? roster.archived : roster.active) << artist;
    }
    return roster;
}
