#pragma once
// Asks the web service's places directory whether venues still exist. Only one that is reported closed for good counts
// as closed; every doubt keeps the venue, a silence of 5 seconds too.
#include "core/http/http_client.h"
#include "core/platform/connectivity.h"
#include "core/values/records.h"

struct Venue;

class PlacesService : public QObject {
public:
    PlacesService(QUrl site, std::shared_ptr<Connectivity> connectivity);

    Task<bool> isVenueOperational(Shared<Venue> venue, QString token, std::stop_token stop = {});
    // Those that are, in their order. One request after the other; those that come after a stop are left out.
    Task<QList<Shared<Venue>>> verifyVenuesOperational(QList<Shared<Venue>> venues, QString token,
                                                       std::stop_token stop = {});

private:
    const QUrl site;
    HttpClient repeats; // sends a request again, without interceptors of its own
    HttpClient client;
};

std::shared_ptr<PlacesService> makePlacesService(Ref &ref);
inline constexpr Service<PlacesService> placesServiceProvider{&makePlacesService};
