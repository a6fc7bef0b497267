#include "features/tours/domain/tour_listing.h"

#include "features/artists/domain/artist.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/venue.h"

#include <QUuid>

namespace {

QString groupOf(const Tour &tour) {
    const QString id = artistIdOf(tour);
    return (tour.name.trimmed() + "_" + (id.isEmpty() ? "named " + tour.artist.trimmed() : id)).toLower();
}

qint64 numberIn(const QString &id) {
    QString digits;
    for (const QChar c : id)
        if (c >= '0' && c <= '9') digits += c;
    return digits.toLongLong();
}

// As many records as there are venues, but only with their places: those in one town share a record.
Records<Venue> placesOf(const Records<Venue> &venues) {
    QHash<QString, Shared<Venue>> places;
    Records<Venue> listed;
    listed.reserve(venues.size());
    for (const auto &venue : venues) {
        if (venue->confirmedSchedule && isReopened(*venue->confirmedSchedule)) { // the list tells of a further one
            listed << venue;
            continue;
        }
        Shared<Venue> &place = places[venue->location];
        if (!place) place = shared(Venue{.location = venue->location});
        listed << place;
    }
    return listed;
}

Records<SavedDocument> withoutTexts(const Records<SavedDocument> &documents) {
    Records<SavedDocument> listed;
    for (const auto &document : documents) {
        SavedDocument head = *document;
        head.content.clear();
        head.formData = {};
        listed << shared(std::move(head));
    }
    return listed;
}

} // namespace

Shared<Tour> asListed(const Shared<Tour> &tour) {
    if (!tour) return tour;
    Tour listed = *tour;
    listed.savedVenues = placesOf(tour->savedVenues);
    listed.documents = withoutTexts(tour->documents);
    listed.discoveredVenues = {};
    listed.savedPressReleases = {};
    listed.savedMedia = {};
    listed.others = {};
    return shared(std::move(listed));
}

TourRefs withoutDuplicates(const TourRefs &tours) {
    TourRefs unique;
    QHash<QString, qsizetype> places;
    for (const auto &tour : tours) {
        const auto place = places.constFind(groupOf(*tour));
        if (place == places.constEnd()) {
            places.insert(groupOf(*tour), unique.size());
            unique << tour;
        } else if (numberIn(tour->id) > numberIn(unique[*place]->id)) {
            unique[*place] = tour;
        }
    }
    return unique;
}

bool isOwnTour(const AppUser &user, const Tour &tour) {
    return !user.assignedTours.contains(tour.id) && (!tour.ownerId || tour.ownerId == user.id);
}

TourRefs toursIn(const ShownAccount &shown, const std::optional<AppUser> &user, const TourRefs &tours) {
    if (!user) return tours;
    TourRefs visible;
    for (const auto &tour : tours) {
        const bool isAssigned = user->assignedTours.contains(tour->id);
        const bool isOfAccount = !shown.mainAccountId || !tour->ownerId || tour->ownerId == shown.mainAccountId;
        if (shown.isMainAccount ? isAssigned && isOfAccount : isOwnTour(*user, *tour)) visible << tour;
    }
    return visible;
}

QString artistIdOf(const Tour &tour) {
    const QString id = tour.artistId.value_or(QString());
    return id == tour.id ? QString() : id;
}

// The same on each machine, and another for each name that a tour had.
QString idOfTypedArtist(const Tour &tour) {
    const QString text = tour.id + '\n' + tour.artist.trimmed().toLower();
    return QUuid::createUuidV5(QUuid(), text).toString(QUuid::WithoutBraces);
}

bool describesAnotherArtist(const Tour &tour, const QList<Shared<Artist>> &artists) {
    const QString id = artistIdOf(tour), name = tour.artist.trimmed().toLower();
    const auto isSame = [](const std::optional<QString> &one, const std::optional<QString> &other) {
        return one && other && !one->trimmed().isEmpty() && one->trimmed() == other->trimmed();
    };
    return std::ranges::any_of(artists, [&](const Shared<Artist> &artist) {
        const bool isHis = artist->id == id || artist->name.trimmed().toLower() == name;
        return !isHis && (isSame(tour.artistImageUrl, artist->imageUrl) || isSame(tour.artistBio, artist->bio));
    });
}

QList<Shared<Artist>> offeredArtists(const QList<Shared<Artist>> &ofSettings, const TourRefs &tours) {
    QList<Shared<Artist>> artists;
    QHash<QString, qsizetype> places;
    for (const auto &artist : ofSettings) {
        const QString name = artist->name.toLower();
        if (const auto place = places.constFind(name); place != places.constEnd()) {
            artists[*place] = artist;
            continue;
        }
        places.insert(name, artists.size());
        artists << artist;
    }
    for (const auto &tour : tours) {
        if (tour->artist.isEmpty() || places.contains(tour->artist.toLower())) continue;
        places.insert(tour->artist.toLower(), artists.size());
        const QString id = artistIdOf(*tour);
        Artist artist{.id = id.isEmpty() ? idOfTypedArtist(*tour) : id, .name = tour->artist};
        if (!describesAnotherArtist(*tour, ofSettings)) {
            artist.genre = tour->artistGenre;
            artist.imageUrl = tour->artistImageUrl;
            artist.bio = tour->artistBio;
        }
        artists << shared(std::move(artist));
    }
    return artists;
}

bool isOnTour(const Artist &artist, const TourRefs &tours) {
    return std::ranges::any_of(tours, [&artist](const Shared<Tour> &tour) {
        return tour->artist.toLower() == artist.name.toLower() || tour->artistId == artist.id;
    });
}
