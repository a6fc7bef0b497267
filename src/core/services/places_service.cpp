#include "core/services/places_service.h"

#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/platform/installation.h"
#include "core/services/connection_retry_interceptor.h"
#include "features/tours/domain/venue.h"

namespace {

QByteArray introduction() {
    const QString system = QSysInfo::kernelType() == "winnt" ? "windows" : QSysInfo::kernelType();
    return ("VelquarinApp/1.0.0 (" + system + '/' + QSysInfo::kernelVersion() + ')').toUtf8();
}

} // namespace

PlacesService::PlacesService(QUrl site, std::shared_ptr<Connectivity> connectivity) : site(std::move(site)) {
    client.add(std::make_unique<ConnectionRetryInterceptor>(repeats, std::move(connectivity)));
}

Task<bool> PlacesService::isVenueOperational(Shared<Venue> venue, QString token, std::stop_token stop) {
    const QByteArray path =
        "/wp-json/velquarin/v1/verify-venue" + query({{"venue_name", venue->venueName}, {"location", venue->location}});
    try {
        const auto answer = co_await client.send({.url = webAddress(site, path),
                                                  .headers = {{"User-Agent", introduction()},
                                                              {"Accept-Language", "en"},
                                                              {"Authorization", "Bearer " + token.toUtf8()},
                                                              {"Content-Type", "application/json"}},
                                                  .longest = std::chrono::seconds(5), // somebody waits to save it
                                                  .stop = stop});
        if (answer.status != 200 || !answer.json.isMap()) co_return true;
        const Json &reported = answer.json[u"business_status"];
        const QString status = reported.isNull() ? "null" : reported.text().toUpper();
        debugPrint("[PlacesProxy] Venue: " + venue->venueName + ", Status: " + status);
        co_return status != "CLOSED_PERMANENTLY";
    } catch (const std::exception &failure) {
        debugPrint("[PlacesProxy] Error during venue verification: " + QString::fromUtf8(failure.what()));
        const auto *refused = dynamic_cast<const HttpFailure *>(&failure);
        if (refused && refused->status() == 403)
            debugPrint("[PlacesProxy] 403 Verification Body: " + refused->answer->json.text());
        co_return true;
    }
}

Task<QList<Shared<Venue>>> PlacesService::verifyVenuesOperational(QList<Shared<Venue>> venues, QString token,
                                                                  std::stop_token stop) {
    if (token.isEmpty()) co_return venues;
    QList<Shared<Venue>> operational;
    for (const auto &venue : venues) {
        const bool isOperational = co_await isVenueOperational(venue, token, stop);
        if (stop.stop_requested()) break;
        if (isOperational) operational << venue;
    }
    co_return operational;
}

std::shared_ptr<PlacesService> makePlacesService(Ref &ref) {
    return std::make_shared<PlacesService>(ref.read(installationProvider).site, ref.read(platformConnectivityProvider));
}
