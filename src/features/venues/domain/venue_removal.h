#pragma once
// A saved venue that the user takes out of the tour, and puts back.
#include "features/tours/domain/tour.h"

Tour withoutVenue(Tour tour, const Shared<Venue> &venue);                   // what research found can be saved again
Tour withVenueBack(Tour tour, const QString &venueKey, const Tour &before); // with all that was confirmed there
