#include "features/promotion/domain/media_outlets.h"

#include <QSet>

namespace {

Tour withOutlet(Tour tour, const OutletKey &key, const std::function<void(MediaOutlet &)> &change) {
    for (auto &outlet : tour.savedMedia) {
        if (keyOf(*outlet) != key) continue;
        MediaOutlet changed = *outlet;
        change(changed);
        if (changed != *outlet) outlet = shared(std::move(changed));
        break;
    }
    return tour;
}

void take(MediaOutlet &outlet, const OutletContact &contact) {
    if (contact.email) outlet.email = contact.email;
    if (contact.firstName) outlet.contactFirstName = contact.firstName;
    if (contact.lastName) outlet.contactLastName = contact.lastName;
}

} // namespace

size_t qHash(const OutletKey &key, size_t seed) { return qHashMulti(seed, key.name, key.type); }
OutletKey keyOf(const MediaOutlet &outlet) { return {outlet.name, outlet.type}; }

Shared<MediaOutlet> outletIn(const Tour &tour, const OutletKey &key) {
    const auto found = std::ranges::find_if(tour.savedMedia, [&key](const auto &each) { return keyOf(*each) == key; });
    return found == tour.savedMedia.end() ? nullptr : *found;
}

Tour withOutletContacted(Tour tour, const OutletKey &key, bool isContacted) {
    return withOutlet(std::move(tour), key,
                      [isContacted](MediaOutlet &outlet) { outlet.contactStatus = isContacted ? "contacted" : ""; });
}

Tour withOutletInCampaign(Tour tour, const MediaOutlet &outlet, bool isInCampaign) {
    if (isInCampaign) tour = withFoundOutlets(std::move(tour), {shared(outlet)});
    return withOutlet(std::move(tour), keyOf(outlet),
                      [isInCampaign](MediaOutlet &stored) { stored.savedToCampaign = isInCampaign; });
}

Tour withOutletContact(Tour tour, const OutletKey &key, const OutletContact &contact) {
    return withOutlet(std::move(tour), key, [&contact](MediaOutlet &outlet) { take(outlet, contact); });
}

Tour withFoundContact(Tour tour, const OutletKey &key, const OutletContact &found) {
    return withOutlet(std::move(tour), key, [&found](MediaOutlet &outlet) {
        if (!outlet.hasValidEmail()) take(outlet, found);
    });
}

Tour withFoundOutlets(Tour tour, const MediaOutlets &found) {
    QSet<OutletKey> known;
    for (const auto &outlet : std::as_const(tour.savedMedia)) known << keyOf(*outlet);
    for (const auto &outlet : found) {
        if (known.contains(keyOf(*outlet))) continue;
        known << keyOf(*outlet);
        MediaOutlet candidate = *outlet;
        candidate.savedToCampaign = false;
        tour.savedMedia << shared(std::move(candidate));
    }
    return tour;
}
