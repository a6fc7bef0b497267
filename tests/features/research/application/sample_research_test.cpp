// Research as it runs in the application of a newcomer: the real browser and the sample web sites of the local service.
#include "features/research/application/agent_service.h"
#include "features/research/application/venue_contact_search.h"

#include "features/artists/domain/artist.h"
#include "features/tours/domain/venue.h"
#include "local_service/venue_directory.h"
#include "local_service/web/gig_dates.h"
#include "local_service/web/web_presence.h"
#include "support/browser_witness.h"
#include "support/fake_platform.h"
#include "support/local_installation.h"
#include "support/run_loop.h"
#include "support/running_service.h"
#include "support/sample_pages.h"

#include <gtest/gtest.h>

TEST(SampleResearch, NeedsNoInternet) {
    RunningService service;
    Scope scope;
    const FakePlatform machine(scope);
    Installation installation = localInstallation(service.address());
    installation.pages.browserHasSandbox = browserOfThisMachine().hasSandbox;
    scope.provide(installationProvider, installation);
    const auto agent = scope.read(agentServiceProvider);
    const auto webView = agent->initSharedWebView();

    const auto artists = resultOf(agent->searchArtists("copper"));
    ASSERT_TRUE(artists && artists->size() == 1);
    EXPECT_EQ(artists->first().name, "The Copper Sons");

    const auto area = resultOf(agent->findMetroAreaId("Leeds, England, United Kingdom", {}));
    ASSERT_TRUE(area);
    EXPECT_GT(resultOf(agent->scrapeVenuesFromMetroArea(*area, {}))->size(), 10);

    const auto venue = std::make_shared<Venue>();
    venue->venueId = local_service::venueDirectory().first().id;
    EXPECT_TRUE(resultOf(agent->fetchVenueBusyDates(venue, QDate::currentDate().addYears(1))));
    const auto pages = service.requests("GET /web-site");
    EXPECT_TRUE(
        std::ranges::any_of(pages, [](const auto &page) { return page.header("User-Agent").contains("Chrome"); }));
}

TEST(SampleResearch, FindsTheContactsOfMostVenues) {
    const Installation installation = localInstallation("http://127.0.0.1");
    const auto pages = std::make_shared<SamplePages>();
    AgentService agent{{.installation = installation, .api = {}, .pages = pages}};
    QMap<local_service::WebPresence::Place, int> found;
    for (const auto &listed : local_service::venueDirectory().first(400)) {
        const auto presence = local_service::presenceOf(listed);
        if (presence.emailPlace == local_service::WebPresence::OwnSite) continue; // it takes a reader of sentences
        const auto venue = std::make_shared<Venue>();
        venue->venueId = listed.id;
        venue->venueName = listed.name;
        venue->location = listed.place->name();
        VenueContactSearch search(pages, installation, venue, {});
        const auto contact = resultOf(search.findVenueContactFallback(
            [&] { return agent.scrapeSongkickVenueDetails(venue, {}, AgentService::Pace::Now); }));
        const auto email = selectBestEmail(contact.allEmails);
        if (!email) continue;
        EXPECT_EQ(email, presence.email.toLower()) << listed.website;
        ++found[presence.emailPlace];
    }
    EXPECT_EQ(found.size(), local_service::WebPresence::Nowhere);
    for (const int count : found) EXPECT_GT(count, 20);
}

TEST(SampleResearch, KnowsOnWhichDaysAVenueIsTaken) {
    AgentService agent{
        {.installation = localInstallation("http://127.0.0.1"), .api = {}, .pages = std::make_shared<SamplePages>()}};
    const QDate last = QDate::currentDate().addYears(1);
    for (const auto &listed : local_service::venueDirectory().first(100)) {
        QList<QDate> taken;
        for (const auto &gig : gigsAt(listed, QDate::currentDate())) taken << gig.date;
        EXPECT_EQ(resultOf(agent.fetchVenueBusyDates(shared(Venue{.venueId = listed.id}), last)), taken) << listed.name;
    }
}
