#include "features/itinerary/providers/route_request.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/services/ai_api.h"

Task<std::optional<TourPlan>> askForRoute(Scope &scope, QString prompt, std::stop_token stop) {
    try {
        const QString answer = co_await scope.read(apiProvider<AiApi>)->performAiRequest(prompt, stop);
        co_return TourPlan::fromMap(objectInResponse(answer));
    } catch (const std::exception &error) {
        debugPrint("[Itinerary] A part of the itinerary failed: " + QString::fromUtf8(error.what()));
    }
    co_return std::nullopt;
}

QString daysWithoutShows(const RouteSegments &segments, const DateFormat &format) {
    QStringList texts;
    for (const auto &[first, last] : segments.failed())
        texts << format(DateTime(first)) + " to " + format(DateTime(last));
    if (texts.isEmpty()) return {};
    return "No shows could be planned from " + texts.join(" and from ") + ". These are days off for now.";
}
