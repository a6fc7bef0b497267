#pragma once
// How the places of a tour are chosen, and which venues and cities lie in them.
#include "features/tour_setup/domain/wizard_tour_data.h"
#include "features/venues/domain/venue_facts.h"

bool isUnitedStates(const QString &name);                           // in any of its ways
QString regionLabel(const QString &country, const QString &region); // "Texas (TX)"
QStringList regionsOf(const QString &country);                      // empty when it can only be toured as a whole
QStringList regionsNamed(const QStringList &regions, const QString &search, Qt::SortOrder order);

// What is offered for a typed text, given what the web service found. The United States stand there as "USA", first as
// soon as they may be meant.
QStringList countriesOffered(const QString &typed, const QStringList &found);
QString countryMeant(const QString &typed, const QStringList &offered); // by Enter; empty when that isn't clear

// A whole country takes the place of its regions, and a region that of its country.
QList<LocationFilter> withLocation(QList<LocationFilter> locations, const LocationFilter &added);

QStringList countriesOf(const QList<LocationFilter> &locations); // each once

// Tells whether a location such as "Austin, TX, USA" lies in one of the places. The city in front names no region, and
// what lies in another country is in none: Seattle, WA isn't in Western Australia.
class ChosenPlaces {
public:
    explicit ChosenPlaces(const QList<LocationFilter> &places);
    bool hold(const QString &location) const; // always without places

private:
    struct Region {
        QString country, name;
    };
    const CountryTest countries; // those that were chosen as a whole
    bool areAnywhere, areWholeCountries = false;
    QMultiHash<QString, Region> regions; // by each of their names
};
