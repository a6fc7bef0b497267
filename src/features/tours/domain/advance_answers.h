#pragma once
#include "core/values/records.h"

struct Venue;

// Venues answer a show's advance on the web site. Gives the local venues with the answers, and the status that came
// with them, which the web service's copy of the tour holds; a venue is found there by its key, else by the token of
// its advance form, else by name and town.
Records<Venue> withAnswersOf(Records<Venue> local, const Records<Venue> &cloud);
