#pragma once
// What the venue research of a tour looks for. The tour keeps it in notes of its own.
#include "features/tours/domain/tour.h"

struct ResearchChoices {
    QStringList cities;         // to search: "Austin, TX"
    QStringList searchedCities; // whole, as they were searched
    QStringList venueTypes;
    bool includesUnknownTypes = false;
    bool operator==(const ResearchChoices &) const = default;

    static ResearchChoices of(const QList<Shared<TourNote>> &notes);
};

// Whether a search for these finds venues that one for those left out.
bool findMore(const ResearchChoices &these, const ResearchChoices &those);

// The content of a note that holds cities, so that each is read back whole.
QString citiesAsNote(const QStringList &cities);

// A change of the tour that edits what it holds by then. Where more is looked for, every city can be searched again.
std::function<Tour(Tour tour)> changeOfChoices(std::function<void(ResearchChoices &choices)> edit);
