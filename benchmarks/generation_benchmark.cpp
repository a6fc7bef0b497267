// The generation of a tour, from "Let's Go!" to its route, with the real browser on the sample web sites: how long it
// takes (to reach: 120 s), and for how long the event loop stands still (16 ms). First as a newcomer lets it find the
// cities of the sample world, then with 5,000 venues to choose from.
#include "core/theme/apply_theme.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tour_setup/application/tour_generation.h"
#include "features/tour_setup/presentation/processing_view.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "local_service/installation_settings.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"
#include "local_service/venue_directory.h"
#include "standstill.h"
#include "support/browser_witness.h"
#include "support/fake_platform.h"

#include <QApplication>
#include <QProcess>

#include <cstdio>

namespace {

constexpr int venuesPerCity = 1000;
const QStringList cities{"London, England, United Kingdom", "Leeds, England, United Kingdom",
                         "Manchester, England, United Kingdom", "Bristol, England, United Kingdom",
                         "Glasgow, Scotland, United Kingdom"};

// What a search finds in a city that has far more venues than the sample world.
Json manyVenues(const QString &city) {
    Json::List rows;
    const auto known = local_service::venuesIn(*local_service::placeIn(city));
    for (int i = 0; i < venuesPerCity; ++i) {
        const local_service::ListedVenue &like = known[size_t(i) % known.size()];
        JsonObject row = local_service::webServiceRow(like);
        if (i >= int(known.size())) {
            row.set("venue_id", "");
            row.set("venue_name", like.name + " " + QString::number(i));
            row.set("score", like.score / 2);
        }
        rows << row;
    }
    return JsonObject{{"success", true}, {"data", rows}};
}

// The web service and the web, as a process of their own so that their work is not taken for the application's.
int serve(bool isLarge) {
    local_service::LocalService service;
    service.start();
    const QString route = "GET venues/search";
    QTimer watch;
    int answered = -1;
    watch.callOnTimeout([&] {
        const int count = int(service.requests(route).size());
        if (std::exchange(answered, count) != count)
            service.fail(route, {.status = 200, .body = manyVenues(cities[count % cities.size()])});
    });
    if (isLarge) watch.start(1);
    std::printf("%s\n", qUtf8Printable(service.address()));
    std::fflush(stdout);
    return QCoreApplication::exec();
}

QString startService(QProcess &process, const QString &option) {
    process.start(QCoreApplication::applicationFilePath(), {option});
    process.waitForReadyRead();
    return QString::fromUtf8(process.readLine()).trimmed();
}

void waitUntil(const std::function<bool()> &condition) {
    while (!condition()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

void measure(const char *what, const QString &option, const QStringList &cities) {
    QProcess process;
    auto settings = local_service::installationSettings(startService(process, option));
    if (!browserOfThisMachine().hasSandbox) settings["VELQUARIN_BROWSER_SANDBOX"] = "off";
    Scope scope;
    const FakePlatform machine(scope);
    scope.provide(installationProvider,
                  readInstallation([&settings](const char *name) { return settings.value(name); }));
    AuthStateNotifier &auth = scope.notifier(authStateProvider);
    waitUntil([&scope] { return scope.read(initialAuthCheckCompleted); });
    finished(auth.login(local_service::ownerEmail, local_service::samplePassword));
    waitUntil([&scope] { return !scope.read(tourListProvider).value().isEmpty(); });
    finished(Clock().delay(std::chrono::seconds(6))); // the user's other tours are loaded by then

    const QDate first = QDate::currentDate().addDays(60);
    const WizardTourData answers{.name = "Northern Lights",
                                 .artist = "Aurora",
                                 .dates = {.start = DateTime(first), .end = DateTime(first.addDays(20))},
                                 .locations = {{"United Kingdom"}},
                                 .discoveryMode =
                                     cities.isEmpty() ? VenueDiscoveryMode::Automatic : VenueDiscoveryMode::City,
                                 .cities = cities,
                                 .venueSizes = {"Small (301-500)", "Medium (Club) (501-1,000)"},
                                 .bookingTemplate = "Hello"};
    ProcessingView view(scope, [](const Shared<Tour> &) {});
    view.resize(1000, 800);
    view.show();
    QElapsedTimer timer;
    const Standstill standstill;
    timer.start();
    if (!startTourGeneration(scope, answers)) return;
    waitUntil([&scope] { return !scope.read(backgroundTourProvider).isGenerating; });
    const BackgroundTourState state = scope.read(backgroundTourProvider);
    std::printf("%-14s %5.1f s, stood still %4.1f ms\n", what, double(timer.elapsed()) / 1000,
                standstill.milliseconds());
    for (const ProcessingStep &step : state.steps)
        std::printf("    %-32s %6s  %s\n", qUtf8Printable(step.title),
                    qUtf8Printable(elapsedTime(step, Instant::now())), qUtf8Printable(step.message));
    process.kill();
    process.waitForFinished();
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    const QStringList options = QCoreApplication::arguments();
    if (options.contains("--serve") || options.contains("--serve-many")) return serve(options.contains("--serve-many"));
    applyTheme(AppTheme::light());
    measure("sample world", "--serve", {});
    measure("5,000 venues", "--serve-many", cities);
}
