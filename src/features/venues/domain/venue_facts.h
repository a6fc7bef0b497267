#pragma once
// What is known of a venue, and what is missing. Each question is answered here alone.
#include "core/values/route.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

// "Austin, TX, US" is the city Austin in the United States.
QString cityOf(const QString &location);
QString countryPartOf(const QString &location); // as it stands there; the whole text when it has one part

// Cities whose name comes more often first, then those with the shorter text.
QStringList sortByFrequency(QStringList cities);

// Whether a place lies in a country or region that is named in any of its ways. Only whole parts of the location count,
// whatever their case. Behind a city alone, two letters that are a state of the United States are that: "Austin, TX".
class CountryTest {
public:
    explicit CountryTest(const QStringList &countries);
    bool holds(const QString &location) const; // always without countries

private:
    QSet<QString> named;   // as they were given
    QSet<QString> aliases; // of those that are countries
    bool isUnitedStatesMeant = false;
};

// One number, maybe with separators of thousands: "1,200", "1 200", "1’200". "500-800" and "1000+" are unknown.
std::optional<int> capacityIn(const std::optional<QString> &text);

// In the place of artists: where a venue comes from.
inline constexpr std::array artistMarkers{"City Search", "Festival Match", "Discovered", "Imported"};

std::optional<GeoPoint> placeOf(const Venue &venue); // on the map

qsizetype freeDaysIn(const Tour &tour, const Venue &venue); // all of them when the tour has no end

inline bool lacksCapacity(const Venue &venue) { return !isKnown(venue.capacity); }
inline bool lacksPlace(const Venue &venue) { return !placeOf(venue); }

// For people: the standard name of its type where there is one, else that which was found, else "Unknown".
QString shownType(const Venue &venue);

QString shownScore(const Venue &venue); // its whole points: "87"; "-" without a score

// The labels of capacity classes that were chosen; "Not Found" stands for an unknown capacity.
inline constexpr auto unknownCapacity = "Not Found";
enum class Unknown { Fail, Pass };
bool isOfSize(const Venue &venue, const QStringList &labels, Unknown unknown = Unknown::Fail);

// A type that was chosen may be a part of the standard one: "club" finds a "Jazz Club".
bool isOfType(const Venue &venue, const QStringList &types, bool includeUnknown);
