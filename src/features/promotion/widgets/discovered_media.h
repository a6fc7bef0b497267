#pragma once
// All media outlets that searches have found for a tour. The user picks those that he wants in his campaign.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/promotion/domain/media_outlets.h"

class OutletList;
class Pill;

class DiscoveredMedia : public Card {
public:
    DiscoveredMedia(Scope &scope, const QString &tourId);
    void showPlaces(bool areVenues); // those around venues, or those around other places

private:
    void showTour(const Shared<Tour> &now);
    void showOutlets();

    Scope &scope;
    const QString tourId;
    Shared<Tour> tour; // as it is shown
    bool areVenues = true;
    Pill *const count;
    OutletList *const list;
};
