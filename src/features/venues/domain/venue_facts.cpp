#include "features/venues/domain/venue_facts.h"

#include "core/utils/typed_number.h"
#include "core/utils/venue_type_categories.h"
#include "core/values/map_projection.h"
#include "core/values/stable_sort.h"
#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/country_regions.h"
#include "features/tours/domain/venue_size.h"

#include <QRegularExpression>

namespace {

bool isState(const QString &code) { // but for Delaware: "Berlin, DE"
    static const QSet<QString> states = [] {
        QSet<QString> codes;
        for (const CountryRegion &state : countryRegions()["United States"]) codes << placeName(state.aliases.first());
        return codes - QSet<QString>{"de"};
    }();
    return states.contains(code);
}

// Qt takes as long for a number as a list for all else that it learns of a venue. Up to 15 digits are as exact this way.
std::optional<double> decimalIn(const std::optional<QString> &text) {
    if (!text) return {};
    const bool isNegative = text->startsWith('-');
    qint64 digits = 0;
    int count = 0, decimals = -1; // none before the point
    for (const QChar each : QStringView(*text).mid(isNegative ? 1 : 0)) {
        if (each == '.' && decimals < 0 && count > 0) {
            decimals = 0;
            continue;
        }
        if (each < '0' || each > '9' || ++count > 15) {
            bool isNumber = false;
            const double number = text->toDouble(&isNumber);
            return isNumber ? std::optional(number) : std::nullopt;
        }
        digits = digits * 10 + (each.unicode() - '0');
        if (decimals >= 0) ++decimals;
    }
    if (count == 0) return {};
    static constexpr std::array powers{1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10, 1e11, 1e12, 1e13, 1e14};
    const double number = double(digits) / powers[size_t(std::max(0, decimals))];
    return isNegative ? -number : number;
}

} // namespace

QString cityOf(const QString &location) { return location.section(',', 0, 0).trimmed(); }

QString countryPartOf(const QString &location) {
    return location.contains(',') ? location.section(',', -1).trimmed() : location;
}

QStringList sortByFrequency(QStringList cities) {
    const auto key = [](const QString &place) { return cityOf(place).toLower(); };
    QHash<QString, int> counts;
    for (const QString &city : cities) ++counts[key(city)];
    const auto rank = [&](const QString &city) { return std::pair(-counts[key(city)], city.size()); };
    stableSort(cities, [&](const QString &a, const QString &b) { return rank(a) < rank(b); });
    return cities;
}

CountryTest::CountryTest(const QStringList &countries) {
    for (const QString &country : countries) {
        named << placeName(country);
        const auto row = std::ranges::find(countryAliases(), country, &CountryAliases::name);
        if (row == countryAliases().end()) continue;
        for (const QString &alias : row->aliases) aliases << placeName(alias);
        if (country == "United States") isUnitedStatesMeant = true;
    }
}

bool CountryTest::holds(const QString &location) const {
    if (named.isEmpty()) return true;
    QStringList parts = location.split(',');
    for (QString &part : parts) part = placeName(part);
    if (std::ranges::any_of(parts, [this](const QString &part) { return named.contains(part); })) return true;
    if (parts.size() == 2 && isState(parts.last())) return isUnitedStatesMeant;
    return aliases.contains(parts.last());
}

std::optional<int> capacityIn(const std::optional<QString> &text) {
    static const QRegularExpression number("^\\D*(\\d{1,3}(?:[,.\\s\\h'’٬]\\d{3})+|\\d+)[^\\d+]*$");
    if (!text) return {};
    bool isNumber = false;
    if (const int plain = text->toInt(&isNumber); isNumber && plain >= 0) return plain; // most are
    QString digits = number.match(withLatinDigits(*text)).captured(1);
    digits.removeIf([](QChar c) { return c < '0' || c > '9'; });
    const int capacity = digits.toInt(&isNumber);
    return isNumber ? std::optional(capacity) : std::nullopt;
}

std::optional<GeoPoint> placeOf(const Venue &venue) {
    const auto latitude = decimalIn(venue.latitude), longitude = decimalIn(venue.longitude);
    if (!latitude || !longitude) return {};
    const GeoPoint place{*latitude, *longitude};
    return isOnEarth(place) ? std::optional(place) : std::nullopt;
}

qsizetype freeDaysIn(const Tour &tour, const Venue &venue) {
    return std::ranges::count_if(venue.availableDates, [&tour](const DateTime &free) {
        return !tour.startDate || !tour.endDate ||
               (tour.startDate->date() <= free.date() && free.date() <= tour.endDate->date());
    });
}

QString shownType(const Venue &venue) {
    if (!isKnown(venue.venueType)) return "Unknown";
    const QString standard = getStandardizedVenueType(*venue.venueType);
    return standard.isEmpty() ? venue.venueType->trimmed() : standard;
}

QString shownScore(const Venue &venue) {
    if (!venue.relativeScore) return "-";
    return QString::number(std::trunc(*venue.relativeScore) + 0., 'f', 0); // never "-0"
}

bool isOfSize(const Venue &venue, const QStringList &labels, Unknown unknown) {
    if (labels.isEmpty()) return true;
    const auto capacity = capacityIn(venue.capacity);
    if (!capacity) return unknown == Unknown::Pass || labels.contains(unknownCapacity);
    return std::ranges::any_of(labels, [&capacity](const QString &label) {
        const auto size = VenueSize::fromLabel(label);
        return size && *capacity >= size->minCapacity && *capacity <= size->maxCapacity;
    });
}

bool isOfType(const Venue &venue, const QStringList &types, bool includeUnknown) {
    if (types.isEmpty()) return true;
    if (!isKnown(venue.venueType)) return includeUnknown;
    const QString standard = getStandardizedVenueType(*venue.venueType);
    return std::ranges::any_of(types, [&standard](const QString &type) {
        return !standard.isEmpty() && standard.contains(type, Qt::CaseInsensitive);
    });
}
