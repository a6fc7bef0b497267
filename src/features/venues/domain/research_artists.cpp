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
    QSet<QString> artists, cities;
    for (const auto &venue : venues) {
        cities << plain(cityOf(venue->location));
        for (const QString &artist : venue->artists) artists << plain(artist);
    }
    AnalyzedSubjects analyzed;
    for (const QString &slug : tour.primaryArtistSlugs)
        if (const QString name = artistNameOfSlug(slug); artists.contains(plain(name))) analyzed.artists << name;
    for (const QString &city : ResearchChoices::of(tour.notes).cities)
        if (const QString name = cityOf(city); cities.contains(plain(name))) analyzed.cities << name;
    return analyzed;
}

QString artistPictureAddress(const QString &images, const QString &slug) {
    const qint64 id = slug.section('-', 0, 0).toLongLong();
    return id > 0 ? images + "/images/media/profile_images/artists/" + QString::number(id) + "/huge_avatar" : QString();
}
