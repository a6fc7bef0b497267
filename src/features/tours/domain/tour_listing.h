#pragma once
// Which of the tours on this machine a user sees.
#include "features/tours/domain/tour.h"
#include "shared/domain/app_user.h"

struct Artist;

using TourRefs = QList<Shared<Tour>>;

// As lists hold it, with what they need of it: dates, notes, plans and papers, and where its venues lie. The rest is most of a
// tour, and there may be hundreds.
Shared<Tour> asListed(const Shared<Tour> &tour);

// Of tours with the same name by the same artist the one that was made last, at the place of the first.
TourRefs withoutDuplicates(const TourRefs &tours);

// One of somebody else that isn't assigned to the user was shared with him once: he may no longer see it.
bool isOwnTour(const AppUser &user, const Tour &tour);

struct ShownAccount {
    bool isMainAccount = false; // for which the user works as a guest
    std::optional<QString> mainAccountId;
};
TourRefs toursIn(const ShownAccount &shown, const std::optional<AppUser> &user, const TourRefs &tours);

// Empty for an artist who was only typed. Earlier versions then gave him the tour's own id, whoever he was.
QString artistIdOf(const Tour &tour);
QString idOfTypedArtist(const Tour &tour); // under which he is offered

// Earlier versions left the picture, genre and biography of the former artist in a tour that got another one.
bool describesAnotherArtist(const Tour &tour, const QList<Shared<Artist>> &artists);

// The artists that screens offer: those of the settings, and those of tours that the settings don't know.
QList<Shared<Artist>> offeredArtists(const QList<Shared<Artist>> &ofSettings, const TourRefs &tours);
bool isOnTour(const Artist &artist, const TourRefs &tours);
