#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/services/venue_api.h"
#include "features/tours/data/venue_files.h"
#include "features/tours/domain/venue_summary.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/providers/research_run.h"
#include "features/venues/providers/venue_research.h"

namespace {

class CityRun : public ResearchRun {
public:
    using ResearchRun::ResearchRun;
    Task<> run(CityResearch options, QStringList cities);

private:
    Task<> research(QString city, int progress, int progressAfter);
    Task<QList<Shared<Venue>>> venuesIn(QString city);

    std::optional<int> venueLimit;             // in each city
    QStringList withoutVenues, withOthersOnly; // cities: the latter have venues, but of no chosen type
};

constexpr NotifierFamily<CityRun> cityRunProvider{whileWatched};

Task<> CityRun::run(CityResearch options, QStringList cities) {
    venueLimit = options.venueLimitPerCity;
    begin("Initializing agent for cities...");
    const auto browser = agent->initSharedWebView();
    const int count = int(cities.size());
    QStringList failed;
    for (int i = 0; i < count && !isStopped() && co_await hasTour(); ++i) {
        try {
            co_await research(cities[i], std::min(90, 100 * i / count), std::min(90, 50 * (2 * i + 1) / count));
        } catch (const std::exception &error) {
            debugPrint("[CityVenueCollection] Error discovering venues in " + cities[i] + ": " +
                       QString::fromUtf8(error.what()));
            failed << cityOf(cities[i]);
        }
    }
    co_await showFindings();
    QString nothing;
    if (!withoutVenues.isEmpty()) nothing += " No venues were found in " + withoutVenues.join(", ") + ".";
    if (!withOthersOnly.isEmpty())
        nothing += " Venues were found in " + withOthersOnly.join(", ") + ", but none of the types that you chose.";
    if (failed.isEmpty()) co_return work->end("City search complete!" + nothing);
    work->fail("The search in " + failed.join(", ") + " failed. Start it again to search there once more.");
}

Task<QList<Shared<Venue>>> CityRun::venuesIn(QString city) {
    auto venues = co_await scope.read(apiProvider<VenueApi>)->searchVenuesInCity(city, {}, stop());
    if (venues.isEmpty()) withoutVenues << cityOf(city);
    if (venues.isEmpty()) co_return venues;
    const ResearchFilter wanted = co_await filter();
    venues.removeIf([&wanted](const Shared<Venue> &venue) { return !wanted.isOfType(*venue); });
    if (venues.isEmpty()) withOthersOnly << cityOf(city);
    co_return venueLimit ? takenInTurns(venues, *venueLimit) : venues;
}

Task<> CityRun::research(QString city, int progress, int progressAfter) {
    tell("Scouring venues in " + cityOf(city) + "...", progress);
    const auto before = co_await tour();
    if (!before) co_return;
    const auto venues = co_await venuesIn(city);
    if (venues.isEmpty() || isStopped()) co_return;
    co_await repository->venueFiles().appendVenuesToCsv(key(), "Discovered_Venues.csv", venues);
    co_await repository->change(key().userId, key().tourId,
                                [venues](Tour tour) { return withVenuesFound(std::move(tour), venues); });
    tell("Processing data for " + cityOf(city) + "...", progressAfter);
    co_await showFindings();
    co_await findCapacities(true, progressAfter);
    if (isStopped()) co_return; // it is searched again the next time
    const auto markSearched = [city, asked = ResearchChoices::of(before->notes)](ResearchChoices &choices) {
        const bool isSearched = choices.searchedCities.contains(city) || findMore(choices, asked);
        if (!isSearched) choices.searchedCities << city;
    };
    co_await repository->change(key().userId, key().tourId, changeOfChoices(markSearched));
}

} // namespace

Task<> runCityVenueCollection(Scope &scope, QString tourId, CityResearch options) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (!tour) co_return;
    const ResearchChoices choices = ResearchChoices::of(tour->notes);
    QStringList cities = choices.cities;
    cities.removeIf([&choices](const QString &city) { return choices.searchedCities.contains(city); });
    if (cities.isEmpty()) {
        const QString message = choices.cities.isEmpty() ? "Add a city to search in first."
                                                         : "All selected cities have already been searched.";
        scope.notifier(researchWorkProvider(tourId)).begin({}).end(message);
        co_return;
    }
    co_await scope.notifier(cityRunProvider(newRunOf(tourId))).run(options, cities);
}
