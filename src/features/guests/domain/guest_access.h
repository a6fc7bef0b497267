#pragma once
// What a main account sees of the rights of its guests, and what its clicks make of them.
#include "features/guests/domain/guest.h"

// Beside the guest's name. What differs from tour to tour has none.
enum class GuestBadge { ReadOnly, Plan, Promote, NoPromote, Financials, Contracts, CreateTours };
QList<GuestBadge> badgesOf(const Guest &guest);

// The rights on one tour. Where they say nothing, those count that the guest has everywhere.
GuestTourPermissions permissionsOn(const Guest &guest, const QString &tourId);
int openTabs(const GuestTourPermissions &permissions); // of the four that can be closed
constexpr int closableTabs = 4;

// No right on a tour is left open: that would be stored as granted.
Guest asShown(Guest guest);

using TourRight = std::optional<bool> GuestRights<std::optional<bool>>::*;
Guest withTourRight(Guest guest, const QString &tourId, TourRight right, bool isAllowed);
Guest withTourReadOnly(Guest guest, const QString &tourId, bool isReadOnly);
Guest withAssignedTour(Guest guest, const QString &tourId, bool isAssigned); // its rights are those that were shown

// Who only looks creates nothing, and who creates something doesn't only look.
Guest withReadOnly(Guest guest, bool isReadOnly);
Guest withCreationRight(Guest guest, bool Guest::*right, bool isAllowed);
