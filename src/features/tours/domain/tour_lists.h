#pragma once
#include "features/tours/domain/tour.h"

// visit("notes", &Tour::notes): every list of records that a tour holds, with its key in the local encoding.
template<class Visit> void eachList(Visit visit) {
    visit("savedVenues", &Tour::savedVenues);
    visit("discoveredVenues", &Tour::discoveredVenues);
    visit("savedPressReleases", &Tour::savedPressReleases);
    visit("savedMedia", &Tour::savedMedia);
    visit("notes", &Tour::notes);
    visit("reminders", &Tour::reminders);
    visit("invoices", &Tour::invoices);
    visit("documents", &Tour::documents);
    visit("tourPlan", &Tour::tourPlans);
}
