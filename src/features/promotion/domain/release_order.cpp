#include "features/promotion/domain/release_order.h"

#include "core/utils/date_format.h"
#include "features/artists/domain/artist.h"
#include "features/papers/domain/tour_papers.h"
#include "features/promotion/domain/press_contact.h"
#include "features/tours/domain/text_join.h"
#include "features/tours/domain/tour_listing.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_names.h"

QString showKey(const ItineraryItem &show) {
    return show.date.toIso() + '_' + show.venueName + '_' + show.locationName;
}

ItineraryDays showsIn(const Tour &tour) {
    ItineraryDays shows = itineraryOf(tour);
    shows.removeIf([](const auto &day) { return !isShow(*day); });
    return shows;
}

Shared<ItineraryItem> showOf(const ReleaseOrder &order, const Tour &tour) {
    if (!order.isForShow) return nullptr;
    for (const auto &show : showsIn(tour))
        if (showKey(*show) == order.show) return show;
    return nullptr;
}

QString obstacleTo(const ReleaseOrder &order, const Tour &tour) {
    if (const QString email = tour.mediaContactEmail.value_or(QString()).trimmed(); !problemWithEmail(email).isEmpty())
        return '"' + email + "\" isn't an email address. Please correct \"Contact Email\" first.";
    if (order.isForShow) return {};
    if (!currentPlan(tour.tourPlans)) return "Please confirm the tour first.";
    return showsIn(tour).isEmpty() ? "Please add some shows to the tour first." : QString();
}

Tour withArtistDetails(Tour tour, const QList<Shared<Artist>> &roster) {
    if (describesAnotherArtist(tour, roster))
        for (auto copied : {&Tour::artistGenre, &Tour::artistBio, &Tour::artistImageUrl}) (tour.*copied).reset();
    const QString id = artistIdOf(tour), name = tour.artist.trimmed().toLower();
    const auto isHe = [](const QString &known, const QString &wanted) { return !wanted.isEmpty() && known == wanted; };
    auto artist = std::ranges::find_if(roster, [&](const auto &each) { return isHe(each->id, id); });
    if (artist == roster.end()) // he was only typed, and written about later
        artist = std::ranges::find_if(roster, [&](const auto &each) { return isHe(each->name.toLower(), name); });
    if (artist == roster.end()) return tour;
    const auto take = [](std::optional<QString> &ofTour, const std::optional<QString> &ofArtist) {
        if (ofArtist && !ofArtist->trimmed().isEmpty()) ofTour = ofArtist;
    };
    take(tour.artistGenre, (*artist)->genre);
    take(tour.artistBio, (*artist)->bio);
    take(tour.artistImageUrl, (*artist)->imageUrl);
    return tour;
}

SavedPressRelease releaseFor(const Shared<ItineraryItem> &show, const Tour &tour, const QString &text, Instant now) {
    SavedPressRelease release{.id = now.milliseconds(), .content = text, .createdAt = DateTime(now)};
    const QString subject = show ? show->venueName : tour.name;
    release.title = "Press Release for " + subject + " - " + DateFormat()(show ? show->date : release.createdAt);
    if (!show) return release;
    const auto venue = std::ranges::find_if(tour.savedVenues, [&show](const auto &each) { return isAt(*show, *each); });
    if (venue != tour.savedVenues.end()) release.clientId = (*venue)->key();
    return release;
}

Tour withReleaseText(Tour tour, const SavedPressRelease &release, const QString &text) {
    const PaperKey key = keyOf(release);
    if (paperIn(tour.savedPressReleases, key))
        return withRelease(std::move(tour), key, [&](SavedPressRelease &latest) {
            latest.content =
                latest.content == release.content ? text : joinedDocument(release.content, text, latest.content);
        });
    SavedPressRelease own = release; // it was deleted meanwhile
    own.content = text;
    return withNewRelease(std::move(tour), std::move(own));
}
