#pragma once
// What the tour setup wizard asks for. Its pages fill one record; a tour is made of it, and the generation looks for
// venues by it. A text that was not given is empty.
#include "features/tours/domain/tour_details.h"

struct LocationFilter { // a place to tour
    QString country;
    std::optional<QString> region = {}; // else all of the country

    QString displayName() const; // "USA - Texas"
    JsonObject write() const;
    bool operator==(const LocationFilter &) const = default;
};

enum class VenueDiscoveryMode {
    Automatic, // the AI endpoint adds cities to those that were chosen
    City,      // only those that were chosen
    Artist,    // where the artist of artistSlug played
};
constexpr auto namesOf(VenueDiscoveryMode) { return std::array{"automatic", "city", "artist"}; }

inline constexpr int noNightLimit = 15; // so many nights in a row stand for any number

struct WizardTourData {
    QString name;
    QString artist, artistId, artistGenre, artistImageUrl;
    QString tourManager, bookingAgent;
    QString mediaContactName, mediaContactEmail;
    TourDates dates;
    QString color = "none";

    QList<LocationFilter> locations;
    VenueDiscoveryMode discoveryMode = VenueDiscoveryMode::Automatic;
    QStringList cities;                    // whole, as they are searched: "Portland, Maine, USA"
    QString artistSlug, similarArtistName; // of the gig-listing site
    bool defineStartCity = false, defineEndCity = false;
    QString startCity, endCity;

    QStringList venueSizes; // labels of VenueSize, and "Not Found"
    bool includeUnknownCapacity = false;
    QStringList venueTypes; // standard ones
    bool includeUnknownVenueTypes = false;
    int consecutiveNights = 5, restDays = 2;
    QString venueInstructions;
    QString bookingTemplate; // follows from the settings

    static WizardTourData fromMap(const JsonObject &map); // all but the template
    JsonObject toMap() const;
    bool operator==(const WizardTourData &) const = default;
};

// The tour that is made of the answers, as TourListNotifier::createTour takes it. What has no field of its own goes into
// notes that the planning of the tour reads.
JsonObject tourMap(const WizardTourData &data, const DateTime &now);
