#pragma once
// The addresses that a venue's contact had before: what was written there still belongs to the venue.
#include "features/tours/domain/venue.h"

QStringList formerEmails(const Venue &venue);
Venue withFormerEmail(Venue venue, const Venue &before); // that of `before`, unless it's the same
