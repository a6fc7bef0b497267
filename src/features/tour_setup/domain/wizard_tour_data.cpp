#include "features/tour_setup/domain/wizard_tour_data.h"

#include "core/http/web_address.h"
#include "core/values/fields.h"
#include "features/tours/domain/tour_note.h"
#include "features/venues/domain/research_choices.h"

namespace {

Json::List notesOf(const WizardTourData &data, const DateTime &now) {
    Json::List notes;
    const auto add = [&](const char *title, const QString &content) {
        notes << TourNote{.title = title, .content = content, .createdAt = now}.toMap();
    };
    QStringList countries;
    for (const LocationFilter &location : data.locations) countries << location.displayName();

    if (!data.venueSizes.isEmpty()) add("Wizard Filter Capacity", data.venueSizes.join(", "));
    if (!countries.isEmpty()) add("Wizard Filter Country", countries.join(", "));
    if (!data.cities.isEmpty()) add("Wizard Filter City", citiesAsNote(data.cities));
    if (!data.venueTypes.isEmpty()) {
        add("Wizard Filter Venue Types", data.venueTypes.join('|'));
        add("Wizard Filter Unknown Venue Types", data.includeUnknownVenueTypes ? "true" : "false");
    }
    add("Booking Email Template", data.bookingTemplate);
    add("Wizard Preference Consecutive Nights", QString::number(data.consecutiveNights));
    add("Wizard Preference Rest Days", QString::number(data.restDays));
    if (!data.venueInstructions.isEmpty()) add("Wizard Venue Instructions", data.venueInstructions);
    return notes;
}

LocationFilter location(const Json &map) {
    const QString region = map[u"region"].toString();
    return {map[u"country"].toString(), region.isEmpty() ? std::nullopt : std::optional(region)};
}

const Fields<WizardTourData> fields{
    {"name", &WizardTourData::name, as::text},
    {"artist", &WizardTourData::artist, as::text},
    {"artistId", &WizardTourData::artistId, as::text},
    {"artistGenre", &WizardTourData::artistGenre, as::text},
    {"artistImageUrl", &WizardTourData::artistImageUrl, as::text},
    {"tourManager", &WizardTourData::tourManager, as::text},
    {"bookingAgent", &WizardTourData::bookingAgent, as::text},
    {"mediaContactName", &WizardTourData::mediaContactName, as::text},
    {"mediaContactEmail", &WizardTourData::mediaContactEmail, as::text},
    {"color", &WizardTourData::color, as::text},
    {"locations", &WizardTourData::locations, as::anyListOf<location>},
    {"discoveryMode", &WizardTourData::discoveryMode, as::name<VenueDiscoveryMode>},
    {"cities", &WizardTourData::cities, as::anyListOf<as::text>},
    {"artistSlug", &WizardTourData::artistSlug, as::text},
    {"similarArtistName", &WizardTourData::similarArtistName, as::text},
    {"defineStartCity", &WizardTourData::defineStartCity, as::flag},
    {"defineEndCity", &WizardTourData::defineEndCity, as::flag},
    {"startCity", &WizardTourData::startCity, as::text},
    {"endCity", &WizardTourData::endCity, as::text},
    {"venueSizes", &WizardTourData::venueSizes, as::anyListOf<as::text>},
    {"includeUnknownCapacity", &WizardTourData::includeUnknownCapacity, as::flag},
    {"venueTypes", &WizardTourData::venueTypes, as::anyListOf<as::text>},
    {"includeUnknownVenueTypes", &WizardTourData::includeUnknownVenueTypes, as::flag},
    {"consecutiveNights", &WizardTourData::consecutiveNights, as::wholeNumberInText},
    {"restDays", &WizardTourData::restDays, as::wholeNumberInText},
    {"venueInstructions", &WizardTourData::venueInstructions, as::text},
};

} // namespace

QString LocationFilter::displayName() const {
    const QString shown = country == "United States" ? "USA" : country;
    return region ? shown + " - " + *region : shown;
}

JsonObject LocationFilter::write() const { return {{"country", country}, {"region", region}}; }

WizardTourData WizardTourData::fromMap(const JsonObject &map) {
    WizardTourData data = fields.read(map);
    data.dates = datesIn(map);
    return data;
}

JsonObject WizardTourData::toMap() const {
    JsonObject map = fields.write(*this);
    write(dates, map);
    return map;
}

JsonObject tourMap(const WizardTourData &data, const DateTime &now) {
    JsonObject map{{"name", data.name.trimmed()}, {"artist", data.artist}, {"artistId", filled(data.artistId)}};
    write(data.dates, map);
    const QStringList slugs = data.artistSlug.isEmpty() ? QStringList() : QStringList(data.artistSlug);
    map.set("primaryArtistSlugs", slugs);
    map.set("notes", notesOf(data, now));
    map.set("artistGenre", filled(data.artistGenre));
    map.set("artistImageUrl", filled(data.artistImageUrl));
    map.set("mediaContactName", filled(data.mediaContactName));
    map.set("mediaContactEmail", filled(data.mediaContactEmail));
    map.set("tourManager", filled(data.tourManager));
    map.set("bookingAgent", filled(data.bookingAgent));
    map.set("color", data.color);
    map.set("startCity", filled(data.startCity));
    map.set("endCity", filled(data.endCity));
    return map;
}
