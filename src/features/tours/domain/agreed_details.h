#pragma once
// The details of a show that are agreed with its venue. They never change under their lock: where somebody still wrote
// while another locked them, what he wrote stays, and they are open again until somebody locks them anew.
#include "features/tours/domain/sides.h"
#include "features/tours/domain/tour.h"

struct ShowSchedule;

// After a change of one that was locked.
void reopenIfChanged(ShowSchedule &show, const ShowSchedule &agreed);
Json reopenIfChanged(const Sides &show, Json joined); // the same for what came of both sides

bool isReopened(const ShowSchedule &show);
QStringList reopenedShows(const Tour &before, const Tour &now); // the names of their venues
