#include "features/promotion/providers/release_writing.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/services/text_api.h"
#include "features/papers/domain/tour_papers.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_notifier.h"

Task<bool> generatePressRelease(Scope &scope, QString tourId, ReleaseOrder order) {
    const auto tour = scope.read(tourProvider(tourId)).value(); // with the contact details that were typed just now
    if (!tour || scope.read(releaseWorkProvider(tourId)).isRunning) co_return false;
    const auto notifier = TourNotifier::keep(scope, tourId);
    const WorkRun run = scope.notifier(releaseWorkProvider(tourId)).begin("Writing the press release...");
    if (const QString obstacle = obstacleTo(order, *tour); !obstacle.isEmpty()) {
        run.fail(obstacle);
        co_return false;
    }
    const auto show = showOf(order, *tour);
    const Tour described = withArtistDetails(*tour, scope.read(artistsProvider));
    QString text;
    try {
        text = co_await scope.read(apiProvider<TextApi>)
                   ->generatePressRelease(order.guidance, order.isForShow ? "specific" : "entire", show, described,
                                          run.stopToken());
    } catch (const std::exception &failure) {
        run.fail("The press release could not be written: " + QString::fromUtf8(failure.what()));
        co_return false;
    }
    if (run.isStopped()) co_return false;
    if (text.trimmed().isEmpty()) {
        run.fail("The web service wrote no press release. Please try again.");
        co_return false;
    }
    const SavedPressRelease release = releaseFor(show, *tour, text, scope.read(clockProvider)->instant());
    const TourOutcome outcome =
        co_await notifier->change([release](Tour latest) { return withNewRelease(std::move(latest), release); });
    outcome ? run.end("The press release is ready.") : run.fail(outcome.problem);
    co_return bool(outcome);
}
