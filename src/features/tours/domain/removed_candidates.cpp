#include "features/tours/domain/removed_candidates.h"

#include "features/tours/domain/venue.h"

namespace {

void setRemoved(Tour &tour, const QSet<QString> &keys) {
    QStringList sorted(keys.begin(), keys.end());
    sorted.sort();
    tour.removedCandidates = sorted;
}

} // namespace

QSet<QString> removedCandidates(const Tour &tour) {
    const QStringList keys = tour.removedCandidates.value_or(QStringList());
    return {keys.begin(), keys.end()};
}

Tour withCandidatesRemoved(Tour tour, const QSet<QString> &keys) {
    if (keys.isEmpty()) return tour;
    setRemoved(tour, removedCandidates(tour) + keys);
    return withoutRemovedCandidates(std::move(tour));
}

Tour withCandidatesAllowed(Tour tour, const QSet<QString> &keys) {
    const QSet<QString> removed = removedCandidates(tour);
    if (removed.intersects(keys)) setRemoved(tour, removed - keys);
    return tour;
}

Tour withoutRemovedCandidates(Tour tour) {
    const QSet<QString> removed = removedCandidates(tour);
    if (!removed.isEmpty())
        tour.discoveredVenues.removeIf([&removed](const auto &venue) { return removed.contains(venue->key()); });
    return tour;
}
