#pragma once
// What notices tell a user of a tour, whether it is his own or he is a guest on it. They show in whatever account he
// works.
#include "features/tours/domain/tour_rights.h"

// In whose workspace the tour lies: that of a main account, or none for the user's own.
std::optional<QString> accountOf(const Tour &tour, const std::optional<AppUser> &user);

// The tour without what they may not tell him. None while nobody knows what its owner allows. The settings are those of
// the account that is shown.
std::optional<Tour> noticedPart(Tour tour, const std::optional<AppUser> &user, const ShownAccount &shown,
                                const std::optional<AppSettings> &settings);
