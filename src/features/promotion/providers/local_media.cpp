#include "features/promotion/providers/local_media.h"

#include "core/log/debug_print.h"
#include "core/providers/api_service_provider.h"
#include "core/providers/connectivity_notifier.h"
#include "core/services/text_api.h"
#include "core/utils/formatters.h"
#include "core/utils/validators.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/promotion/domain/media_campaign.h"
#include "features/tours/domain/venue_findings.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"

namespace {

constexpr int searchesAtOnce = 4;
const QStringList mediaScopes{"Local/Community", "Regional", "National/Major"};

std::optional<QString> knownOrNone(const QString &text) {
    return isKnown(text) ? std::optional(text.trimmed()) : std::nullopt;
}

struct Lookups {
    int count = 0, found = 0, failed = 0;
    QString problem; // of the first that failed
    QString text() const {
        const QString result =
            QString("Found %1 of %2.").arg(found).arg(counted(count, "email address", "email addresses"));
        return failed == 0 ? result : result + QString(" %1 could not be looked up: %2").arg(failed).arg(problem);
    }
};

} // namespace

struct LocalMedia::Search {
    const MediaSearch order;
    const WorkRun run;
    MediaSearchReport report = {.missingVenues = order.missingVenues};
    int begun = 0, done = 0;

    void tell() const {
        const int count = int(order.places.size());
        if (count > 1)
            run.tell(QString("Looking for media outlets around %1 places... %2 done").arg(count).arg(done), done,
                     count);
    }
};

LocalMedia::LocalMedia(Ref &ref, QString tourId)
    : Notifier(ref, {}), userId(ref.watch(signedInUserIdProvider)), tourId(std::move(tourId)) {}

Task<> LocalMedia::store(std::function<Tour(Tour latest)> change) {
    const auto repository = scope.read(tourRepositoryProvider);
    const TourOutcome outcome = co_await outcomeOf(repository->change(userId, tourId, std::move(change)));
    if (!outcome) throw std::runtime_error(outcome.problem.toStdString());
}

// ---- outlets ----

Task<> LocalMedia::findLocalMedia(MediaSearch order) {
    const QString where = order.places.isEmpty() ? QString() : order.places.first().source;
    const auto search = std::make_shared<Search>(
        order,
        scope.notifier(mediaSearchWorkProvider(tourId)).begin("Looking for media outlets around " + where + "..."));
    setState({});
    search->tell();
    QList<Task<>> searches;
    for (int i = 0; i < searchesAtOnce; ++i) searches << searchPlaces(search);
    co_await allOf(searches);
    const MediaSearchReport &report = search->report;
    report.failed.isEmpty() ? search->run.end(report.text()) : search->run.fail(report.text());
}

Task<> LocalMedia::searchPlaces(std::shared_ptr<Search> search) {
    while (search->begun < search->order.places.size() && !search->run.isStopped()) {
        co_await searchAround(search, search->order.places[search->begun++]);
        ++search->done;
        search->tell();
    }
}

Task<> LocalMedia::searchAround(std::shared_ptr<Search> search, MediaPlace place) {
    MediaSearchReport &report = search->report;
    try {
        const auto groups = co_await scope.read(apiProvider<TextApi>)
                                ->fetchLocalMedia({.location = place.location,
                                                   .scopes = mediaScopes,
                                                   .searchSource = place.source,
                                                   .radius = search->order.radius},
                                                  search->run.stopToken());
        if (search->run.isStopped()) co_return;
        MediaOutlets found;
        for (const MediaGroup &group : groups) found << group.outlets;
        found.removeIf([](const auto &outlet) { return outlet->name.trimmed().isEmpty(); });
        if (found.isEmpty()) report.withoutOutlets << place.source;
        co_await store([found](Tour latest) { return withFoundOutlets(std::move(latest), found); });
        change([&found](MediaOutlets &latest) { latest << found; });
        report.found += int(found.size());
    } catch (const std::exception &failure) {
        if (search->run.isStopped()) co_return;
        report.failed << place.source;
        if (report.problem.isEmpty()) report.problem = QString::fromUtf8(failure.what());
    }
}

// ---- their contacts ----

Task<> LocalMedia::fetchEmailsForAllOutlets() {
    const WorkRun run = scope.notifier(mediaContactWorkProvider(tourId)).begin("Fetching emails…");
    const auto tour = scope.read(tourProvider(tourId)).value(); // with an outlet that was chosen just now
    MediaOutlets outlets = tour ? campaignOf(*tour) : MediaOutlets();
    outlets.removeIf([](const auto &outlet) { return outlet->hasValidEmail(); });
    if (outlets.isEmpty()) co_return run.end("All outlets already have emails fetched.");

    Lookups lookups{.count = int(outlets.size())};
    for (int i = 0; i < lookups.count && !run.isStopped(); ++i) {
        run.tell(QString("Fetching emails… %1 / %2").arg(i).arg(lookups.count), i, lookups.count);
        try {
            lookups.found += co_await findContact(outlets[i], run.stopToken());
        } catch (const std::exception &failure) {
            const QString reason = QString::fromUtf8(failure.what());
            debugPrint("[PROMOTE] fetchEmailsForAllOutlets error for " + outlets[i]->name + ": " + reason);
            if (lookups.failed++ == 0) lookups.problem = reason;
            if (scope.read(isOfflineProvider)) break; // so would the others
        }
    }
    lookups.failed == 0 ? run.end(lookups.text()) : run.fail(lookups.text());
}

Task<bool> LocalMedia::findContact(Shared<MediaOutlet> outlet, std::stop_token stop) {
    const MediaContact found = co_await scope.read(apiProvider<TextApi>)->fetchMediaContact(*outlet, stop);
    const OutletContact contact{.email = found.email.trimmed(),
                                .firstName = knownOrNone(found.firstName),
                                .lastName = knownOrNone(found.lastName)};
    if (stop.stop_requested() || !isValidEmail(*contact.email)) co_return false;
    co_await store(
        [key = keyOf(*outlet), contact](Tour latest) { return withFoundContact(std::move(latest), key, contact); });
    co_return true;
}
