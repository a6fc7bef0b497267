#pragma once
// An invoice that nobody has got yet goes to the contact that its venue has now, unless another address was typed.
#include "features/tours/domain/tour.h"

Tour withInvoicesReaddressed(Tour tour, const Tour &before); // the same before its venues were changed
