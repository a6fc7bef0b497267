#include "features/venues/domain/research_artists.h"

#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_rows.h"
#include "features/venues/domain/research_choices.h"
#include "features/venues/domain/venue_facts.h"

namespace {

QString plain(const QString &name) { return name.trimmed().toLower(); }

QSet<QString> ownNames(const Tour &tour) {
    QSet<QString> names{plain(tour.artist)};
    for (const QString &slug : tour.primaryArtistSlugs) names << plain(artistNameOfSlug(slug));
    return names;
}

} // namespace

ResearchedArtists researchedArtists(const Tour &tour, const QList<Shared<Venue>> &venues) {
    QSet<QString> names;
    for (const auto &venue : venues)
        for (const QString &artist : venue->artists) names << artist;
    for (const char *marker : artistMarkers) names.remove(marker);
    QHash<QString, QString> slugs; // by name
    for (const QString &slug : tour.similarArtistSlugs) slugs.insert(plain(artistNameOfSlug(slug)), slug);

    ResearchedArtists artists{.venueCount = venues.size(), .artistCount = names.size()};
    const QSet<QString> own = ownNames(tour);
    for (const QString &name : std::as_const(names))
        if (const QString key = plain(name); !own.contains(key)) artists.similar << SimilarArtist{name, slugs[key]};
    std::ranges::sort(artists.similar, {}, &SimilarArtist::name);
    return artists;
}

AnalyzedSubjects analyzedSubjects(const Tour &tour, const QList<Shared<Venue>> &venues) {
    const auto isSame = [](const QString &name) {
        return [&name](const QString &other) { return name.compare(other.trimmed(), Qt::CaseInsensitive) == 0; };
    };
    AnalyzedSubjects analyzed;
    for (const QString &slug : tour.primaryArtistSlugs) {
        const QString name = artistNameOfSlug(slug);
        const auto hasPlayed = [&](const auto &venue) { return std::ranges::any_of(venue->artists, isSame(name)); };
        if (std::ranges::any_of(venues, hasPlayed)) analyzed.artists << name;
    }
    for (const QString &city : ResearchChoices::of(tour.notes).cities) {
        const QString name = cityOf(city);
        const auto isThere = [&](const auto &venue) { return isSame(name)(cityOf(venue->location)); };
        if (std::ranges::any_of(venues, isThere)) analyzed.cities << name;
    }
    return analyzed;
}

QString artistPictureAddress(const QString &images, const QString &slug) {
    const qint64 id = slug.section('-', 0, 0).toLongLong();
    return id > 0 ? images + "/images/media/profile_images/artists/" + QString::number(id) + "/huge_avatar" : QString();
}
