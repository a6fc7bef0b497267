// Free dates and places of 200 venues, read on the sample web sites with the real browser, into an open tour that has
// as many; every fifth page has 1 MB. Told are the longest time for which the event loop stood still (to reach: 16 ms)
// and how much memory of its own the program took (60 MB), also when all is over (10 MB). A number of venues as argument
// makes it shorter.
#include "core/platform/atomic_file.h"
#include "features/research/application/agent_service.h"
#include "generated_tour.h"
#include "local_service/installation_settings.h"
#include "local_service/web/web_world.h"
#include "opened_repository.h"
#include "standstill.h"
#include "support/browser_witness.h"
#include "support/page_server.h"

#include <QProcess>

#include <cstdio>

namespace {

constexpr qsizetype bundle = 20, longPage = 1'000'000;

// The web, as a process of its own so that its work is not taken for the application's.
int serve() {
    PageServer web;
    web.answerTo = [](const QString &address) {
        auto reply = local_service::visitWebSite({.address = address});
        static const QByteArray row =
            "<li class=\"review\"><p>A <b>fine</b> night, <a href=\"/users/7\">said Ann</a>.</p></li>\n";
        if (qHash(address, 0) % 5 == 0) reply.body += row.repeated(longPage / row.size());
        return PageServer::Answer{
            .body = reply.body, .type = reply.type, .status = QByteArray::number(reply.status) + " Answer"};
    };
    std::printf("%s\n", qUtf8Printable(web.address({})));
    std::fflush(stdout);
    return QCoreApplication::exec();
}

QString startWeb(QProcess &web) {
    web.start(QCoreApplication::applicationFilePath(), {"--serve"});
    web.waitForReadyRead();
    return QString::fromUtf8(web.readLine()).trimmed();
}

double ownMemory() { // in MB, without what it shares with others
    QFile status("/proc/self/status");
    if (!status.open(QIODevice::ReadOnly)) return 0;
    const QByteArray text = status.readAll();
    return text.mid(text.indexOf("RssAnon:") + 8).trimmed().split(' ').first().toDouble() / 1024;
}

Tour tourOfSampleVenues(int venues) {
    Tour tour = generatedTour(0);
    for (int i = 0; i < venues; ++i) {
        Venue venue = generatedVenue(i);
        venue.venueId = QString::number(10'000'000 + i / 20 * 1000 + i % 20);
        tour.savedVenues.append(shared(venue));
    }
    return tour;
}

class Research : public QObject {
public:
    Research(Scope &scope, TourRepository &tours) : agent(scope.read(agentServiceProvider)), tours(tours) {}

    Task<> run(Shared<Tour> tour) {
        const auto webView = agent->initSharedWebView();
        const QDate today = QDate::currentDate();
        QList<QDate> candidates;
        for (int day = 0; day < 90; ++day) candidates.append(today.addDays(day));
        co_await agent->batchFetchAvailability(
            tour->savedVenues, candidates, [](int, int, const QString &) {},
            [this, id = tour->id](const AgentService::FoundFreeDates &found) {
                waiting.append(found);
                ++read;
                if (waiting.size() == bundle) store(id);
            },
            {});
        store(tour->id);
    }
    int read = 0;

private:
    void store(const QString &tourId) {
        (void)tours.change("1", tourId, [found = std::exchange(waiting, {})](Tour tour) {
            for (auto &venue : tour.savedVenues)
                for (const auto &one : found)
                    if (one.venueKey == venue->key()) {
                        Venue changed = *venue;
                        changed.availableDates.clear();
                        for (const QDate date : one.dates) changed.availableDates.append(DateTime(date));
                        venue = shared(changed);
                    }
            return tour;
        });
    }
    const std::shared_ptr<AgentService> agent;
    TourRepository &tours;
    QList<AgentService::FoundFreeDates> waiting;
};

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    if (QCoreApplication::arguments().contains("--serve")) return serve();

    const int given = QCoreApplication::arguments().value(1).toInt(), venues = given ? given : 200;
    QProcess web;
    auto settings = local_service::installationSettings("http://127.0.0.1:1");
    settings["VELQUARIN_PAGE_PROXY"] = startWeb(web);
    settings["VELQUARIN_PAGE_PAUSES"] = "0.01";
    if (!browserOfThisMachine().hasSandbox) settings["VELQUARIN_BROWSER_SANDBOX"] = "off";
    Scope scope;
    scope.provide(installationProvider,
                  readInstallation([&settings](const char *name) { return settings.value(name); }));

    const QTemporaryDir disk;
    const Tour tour = tourOfSampleVenues(venues);
    writeFileAtomically(disk.filePath("tours/1/" + tour.id + "/tour.json"), Json(tour.toMap()).toUtf8());
    const auto tours = openRepository(disk.path());
    const Shared<Tour> stored = finished(tours->getTour("1", tour.id));

    const double before = ownMemory();
    double most = before;
    QTimer watch;
    watch.callOnTimeout([&] { most = std::max(most, ownMemory()); });
    watch.start(50);
    QElapsedTimer timer;
    timer.start();
    Research research(scope, *tours);
    {
        const Standstill standstill;
        finished(research.run(stored));
        std::printf("%d of %d venues read in %.0f s, stood still %4.1f ms\n", research.read, venues,
                    double(timer.elapsed()) / 1000, standstill.milliseconds());
    }
    finished(Clock().delay(std::chrono::seconds(8))); // the browser is closed by then
    std::printf("memory %.0f MB, %.0f MB more at most, %.0f MB more at the end\n", before, most - before,
                ownMemory() - before);
    web.kill();
    web.waitForFinished();
}
