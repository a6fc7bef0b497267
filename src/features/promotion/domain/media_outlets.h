#pragma once
// Changes of a tour's media outlets. Each hits the one outlet that is meant, and of that only what it says:
//     co_await tour.change([outlet](Tour tour) { return withOutletContacted(std::move(tour), outlet, true); });
#include "features/tours/domain/media_outlet.h"
#include "features/tours/domain/tour.h"

using MediaOutlets = QList<Shared<MediaOutlet>>;

struct OutletKey {
    QString name, type;
    bool operator==(const OutletKey &) const = default;
};
size_t qHash(const OutletKey &key, size_t seed = 0);
OutletKey keyOf(const MediaOutlet &outlet);

Shared<MediaOutlet> outletIn(const Tour &tour, const OutletKey &key); // none when the tour doesn't have it

inline bool isContacted(const MediaOutlet &outlet) { return outlet.contactStatus == "contacted"; }

Tour withOutletContacted(Tour tour, const OutletKey &key, bool isContacted);
Tour withOutletInCampaign(Tour tour, const MediaOutlet &outlet, bool isInCampaign); // joins the tour when it is new

struct OutletContact {
    std::optional<QString> email, firstName, lastName; // none: as it is
    bool operator==(const OutletContact &) const = default;
};
Tour withOutletContact(Tour tour, const OutletKey &key, const OutletContact &contact); // as the user has it
Tour withFoundContact(Tour tour, const OutletKey &key, const OutletContact &found);    // unless there is one by now

// Found by a search; they wait for the user to choose them. Those that the tour has stay as they are.
Tour withFoundOutlets(Tour tour, const MediaOutlets &found);
