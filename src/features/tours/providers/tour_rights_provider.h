#pragma once
// What the signed-in user sees of a tour and may do with it, in the account that is shown:
//     scope.watch(tourRightsProvider(tour->id), guard,
//                 [guard](const TourRights &rights) { guard->setReadOnly(rights.isReadOnly); });
#include "core/state/scope.h"
#include "features/tours/domain/tour_rights.h"

TourRights rightsOfUser(Ref &ref, const QString &tourId);
inline constexpr DerivedFamily<TourRights> tourRightsProvider{&rightsOfUser};

// The same in words, for the log; empty while nobody is signed in.
QStringList rightsReport(Ref &ref);
inline constexpr Derived<QStringList> rightsReportProvider{&rightsReport};

// Whether the user may create tours and artists in the account that is shown.
bool canCreateTour(Ref &ref);
bool canCreateArtist(Ref &ref);
inline constexpr Derived<bool> canCreateTourProvider{&canCreateTour};
inline constexpr Derived<bool> canCreateArtistProvider{&canCreateArtist};
