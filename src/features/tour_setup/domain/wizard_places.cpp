#include "features/tour_setup/domain/wizard_places.h"

#include "core/utils/search_text.h"
#include "features/tours/domain/country_aliases.h"
#include "features/tours/domain/country_regions.h"

namespace {

const QString unitedStates = "United States", shortUnitedStates = "USA";

QStringList wholeCountries(const QList<LocationFilter> &places) {
    QStringList countries;
    for (const LocationFilter &place : places)
        if (!place.region) countries << place.country;
    return countries;
}

QString withoutPostalCode(const QString &part) { // "TX 78701"
    if (std::ranges::none_of(part, [](QChar c) { return c.isDigit(); })) return part;
    QStringList words = part.split(' ');
    words.removeIf([](const QString &word) { return std::ranges::any_of(word, [](QChar c) { return c.isDigit(); }); });
    return words.join(' ');
}

bool mayMeanUnitedStates(const QString &typed) {
    static const QStringList names{"united states", "usa", "us", "u.s.a.", "america", "united states of america"};
    const QString start = typed.toLower();
    return !start.isEmpty() && std::ranges::any_of(names, [&](const QString &name) { return name.startsWith(start); });
}

// Which of them somebody means by "UK", "England" or "Deutschland".
QString countryAmong(const QStringList &countries, const QString &typed) {
    const QString meant = countryNamed(typed);
    const auto found = std::ranges::find(countries, meant, &countryNamed);
    return meant.isEmpty() || found == countries.end() ? QString() : *found;
}

} // namespace

bool isUnitedStates(const QString &name) { return countryNamed(name) == unitedStates; }

QString regionLabel(const QString &country, const QString &region) {
    const QString code = isUnitedStates(country) ? usStateCodes().value(region) : QString();
    return code.isEmpty() ? region : region + " (" + code + ")";
}

QStringList regionsOf(const QString &country) {
    QStringList names;
    for (const CountryRegion &region : countryRegions().value(country)) names << region.name;
    return names;
}

QStringList regionsNamed(const QStringList &regions, const QString &search, Qt::SortOrder order) {
    QStringList found = regions;
    found.removeIf([&search](const QString &region) { return !holdsText(region, search); });
    found.sort();
    if (order == Qt::DescendingOrder) std::ranges::reverse(found);
    return found;
}

// The web service looks for what was typed in the countries' names: to "UK" it answers "Ukraine", to "England" nothing.
QStringList countriesOffered(const QString &typed, const QStringList &found) {
    QStringList offered;
    if (mayMeanUnitedStates(typed)) offered << shortUnitedStates;
    const QString meant = countryNamed(typed), known = countryAmong(found, typed);
    const bool isOtherName =
        !meant.isEmpty() && !isUnitedStates(meant) && meant.compare(typed, Qt::CaseInsensitive) != 0;
    if (isOtherName) offered << (known.isEmpty() ? meant : known);
    for (const QString &name : found)
        offered << (name.compare(unitedStates, Qt::CaseInsensitive) == 0 ? shortUnitedStates : name);
    offered.removeDuplicates();
    return offered;
}

QString countryMeant(const QString &typed, const QStringList &offered) {
    if (offered.size() == 1) return offered.first();
    for (const QString &country : offered)
        if (country.compare(typed, Qt::CaseInsensitive) == 0) return country;
    return countryAmong(offered, typed);
}

QList<LocationFilter> withLocation(QList<LocationFilter> locations, const LocationFilter &added) {
    if (locations.contains(added)) return locations;
    locations.removeIf([&added](const LocationFilter &each) {
        return each.country == added.country && each.region.has_value() != added.region.has_value();
    });
    return locations << added;
}

QStringList countriesOf(const QList<LocationFilter> &locations) {
    QStringList countries;
    for (const LocationFilter &location : locations) countries << location.country;
    countries.removeDuplicates();
    return countries;
}

ChosenPlaces::ChosenPlaces(const QList<LocationFilter> &places)
    : countries(wholeCountries(places)), areAnywhere(places.isEmpty()) {
    for (const LocationFilter &place : places) {
        if (!place.region) areWholeCountries = true;
        const auto known = countryRegions().value(place.country);
        for (const CountryRegion &region : known)
            if (!place.region || region.name == *place.region)
                for (const QString &name : region.aliases + QStringList(region.name))
                    regions.insert(placeName(name), {place.country, placeName(region.name)});
        if (place.region && std::ranges::find(known, *place.region, &CountryRegion::name) == known.end())
            regions.insert(placeName(*place.region), {place.country, placeName(*place.region)});
    }
}

bool ChosenPlaces::hold(const QString &location) const {
    if (areAnywhere || (areWholeCountries && countries.holds(location))) return true;
    if (regions.isEmpty()) return false;
    QStringList parts = location.split(',');
    for (QString &part : parts) part = placeName(withoutPostalCode(part));
    const QString last = parts.last();
    const bool mayEndInCountry = parts.size() > 2 || last.size() > 2; // "Los Angeles, CA" doesn't
    const QString country = mayEndInCountry ? countryNamed(last) : QString();
    if (!country.isEmpty() && parts.size() > 1 && !regions.contains(last)) parts.removeLast();
    if (parts.size() > 1) parts.removeFirst();
    return std::ranges::any_of(parts, [&](const QString &part) {
        const auto meant = regions.values(part);
        return std::ranges::any_of(meant, [&](const Region &region) {
            return country.isEmpty() || country == region.country || region.name == last;
        });
    });
}
