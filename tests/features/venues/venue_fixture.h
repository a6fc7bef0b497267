#pragma once
// A tour that a screen shows, and the sample web sites for its research.
#include "features/research/data/web_pages.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "support/open_tour.h"
#include "support/sample_pages.h"

class VenueFixture : public TourFixture {
protected:
    VenueFixture() {
        const Installation plain = scope.read(installationProvider);
        Installation installation = plain;
        installation.gigSite = QUrl(local_service::gigSiteAddress);
        installation.webSearch = QUrl(local_service::webSearchAddress);
        scope.provide(installationProvider, installation);
        scope.provide(pageSourceProvider, std::shared_ptr<PageSource>(pages));
        watch(venueSummaryProvider(tourId));
    }
    void save(const QList<Shared<Venue>> &venues) {
        change([venues](Tour &tour) { tour.savedVenues = Records<Venue>(venues); });
    }
    Shared<Venue> saved(const QString &name) {
        const auto tour = stored();
        for (const auto &venue : tour->savedVenues)
            if (venue->venueName == name) return venue;
        return nullptr;
    }
    QList<Shared<Venue>> known() { return scope.read(venueSummaryProvider(tourId)).value(); }

    const std::shared_ptr<SamplePages> pages = std::make_shared<SamplePages>();
};
