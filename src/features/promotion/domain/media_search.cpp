#include "features/promotion/domain/media_search.h"

#include "core/utils/formatters.h"
#include "features/tours/domain/venue.h"

namespace {

QString radiusOf(const MediaSearchForm &form) {
    if (!form.hasSurroundings) return {};
    const int radius = form.radius.toInt();
    return QString("%1 %2").arg(radius > 0 ? radius : 50).arg(form.radiusUnit);
}

Shared<Venue> venueWithKey(const Tour &tour, const QString &key) {
    const auto found = std::ranges::find_if(tour.savedVenues, [&key](const auto &each) { return each->key() == key; });
    return found == tour.savedVenues.end() ? nullptr : *found;
}

} // namespace

MediaSearch searchFor(const MediaSearchForm &form, const Tour &tour) {
    MediaSearch search{.radius = radiusOf(form)};
    const QString location = form.location.trimmed();
    if (!form.isAroundVenues) {
        search.places = {{location, location}};
        return search;
    }
    for (const QString &key : form.venues) {
        if (const auto venue = venueWithKey(tour, key))
            search.places.append({venue->location, venue->venueName});
        else
            ++search.missingVenues;
    }
    return search;
}

bool wasSearched(const MediaSearchForm &form, const Tour &tour) {
    const QList<MediaPlace> places = searchFor(form, tour).places;
    return std::ranges::any_of(tour.savedMedia, [&places](const auto &outlet) {
        return std::ranges::find(places, outlet->searchSource, &MediaPlace::source) != places.end();
    });
}

QString MediaSearchReport::text() const {
    QStringList sentences;
    if (found > 0) sentences << "Found " + counted(found, "media outlet") + '.';
    if (!withoutOutlets.isEmpty()) sentences << "No media outlets were found around " + abridged(withoutOutlets) + ".";
    if (!failed.isEmpty()) sentences << "The search around " + abridged(failed) + " failed: " + problem;
    if (missingVenues > 0)
        sentences << QString("%1 of the venues that you chose %2 no longer among those of the tour.")
                         .arg(missingVenues)
                         .arg(missingVenues == 1 ? "is" : "are");
    return sentences.join(' ');
}
