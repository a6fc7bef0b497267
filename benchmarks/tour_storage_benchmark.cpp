// A tree of 300 tours, 20 of which hold 2,000 venues: listing all of them beside parsing the same files with
// QJsonDocument, one changed note in the largest tour beside writing that file, and that tour on its way to the web
// service and back. "worked" is what all threads of the application did for it, also when others use the processor.
// Meanwhile the event loop must go on: the longest time that it stood still is told too. Before that, what stays in
// memory after somebody has signed in on a new computer, where 50 of his 300 tours have 2 MB (to reach: 200 MB).
#include "core/platform/atomic_file.h"
#include "features/tours/domain/note_changes.h"
#include "generated_tour.h"
#include "local_service/local_service.h"
#include "opened_repository.h"
#include "standstill.h"

#include <QJsonDocument>
#include <QProcess>
#include <QTemporaryDir>
#include <QThread>
#include <QThreadPool>

#include <future>

#include <cstdio>
#include <malloc.h>

namespace {

constexpr int allTours = 300, largeTours = 20, venues = 2000;

double used(clockid_t clock) { // of the processor, in ms
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

template<class Work> double best(int times, Work work) {
    double shortest = 1e9;
    for (int i = 0; i < times; ++i) {
        QElapsedTimer timer;
        timer.start();
        work(i);
        shortest = std::min(shortest, double(timer.nsecsElapsed()) / 1e6);
    }
    return shortest;
}

QStringList storeTours(const QString &folder) {
    QStringList files;
    for (const int size : {venues, 12}) {
        Tour tour = generatedTour(size);
        while (files.size() < (size == venues ? largeTours : allTours)) {
            tour.id = "tour_" + QString::number(1'760'000'000'000 + files.size());
            tour.name = "Tour " + QString::number(files.size());
            files << folder + "/" + tour.id + "/tour.json";
            writeFileAtomically(files.last(), Json(tour.toMap()).toUtf8());
        }
    }
    return files;
}

void parseWithQt(const QStringList &paths) {
    for (const QString &path : paths) {
        QFile file(path);
        if (!file.open(QIODevice::ReadOnly) || QJsonDocument::fromJson(file.readAll()).isNull())
            qFatal("%s", qUtf8Printable(path));
    }
}

class ServiceBeside { // on a thread of its own, so that its work is not taken for the application's
public:
    ServiceBeside() : thread(QThread::create([this] { run(); })) { thread->start(); }
    ~ServiceBeside() {
        thread->quit();
        thread->wait();
    }
    double worked() const { return used(clock); }
    const ServiceAccess access() { return told.get_future().get(); }

private:
    void run() {
        pthread_getcpuclockid(pthread_self(), &clock);
        local_service::LocalService service(local_service::LocalService::Data::Empty);
        service.start();
        const qint64 id = service.state.addAccount({.id = 1, .email = "a@b.example"}).id;
        told.set_value({service.address(), QString::number(id), service.state.tokens.issue(id)});
        QEventLoop().exec();
    }
    std::promise<ServiceAccess> told;
    clockid_t clock = 0;
    const std::unique_ptr<QThread> thread;
};

void tellMemory(const char *when) {
    finished(Clock().delay(std::chrono::seconds(2))); // for it to be tidied up
    QThreadPool::globalInstance()->waitForDone();
    QFile file("/proc/self/statm");
    const qint64 held = file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() * 4096 : 0;
    std::printf("%-20s %6lld MB held, %lld in use\n", when, held >> 20, qint64(mallinfo2().uordblks) >> 20);
}

// ---- the first sign-in ----

constexpr int fullTours = 50, venuesOfFullTour = 1000;
QString idOf(int tour) { return "tour_" + QString::number(1'770'000'000'000 + tour); }

int serve() { // a process of its own, so that its memory isn't taken for the application's
    local_service::LocalService service(local_service::LocalService::Data::Empty);
    const qint64 id = service.state.addAccount({.id = 1, .email = "a@b.example"}).id;
    for (int i = 0; i < allTours; ++i) {
        Tour tour = generatedTour(i < fullTours ? venuesOfFullTour : 12);
        tour.id = idOf(i);
        tour.name = "Tour " + QString::number(i);
        service.state.addTour(id, tour.toJson());
    }
    service.start();
    std::printf("%s %s\n", qUtf8Printable(service.address()), qUtf8Printable(service.state.tokens.issue(id)));
    std::fflush(stdout);
    return QCoreApplication::exec();
}

void signIn() {
    QProcess service;
    service.start(QCoreApplication::applicationFilePath(), {"--serve"});
    service.waitForReadyRead(-1);
    const QStringList access = QString::fromUtf8(service.readLine()).trimmed().split(' ');
    const QTemporaryDir disk;
    const auto tours = openRepository(disk.path(), {access.value(0), "1", access.value(1)});
    for (int i = 0; i < allTours; ++i) finished(tours->refreshTour("1", idOf(i)));
    const auto listed = finished(tours->getTours("1"));
    if (listed.size() != allTours) qFatal("tours are missing");
    tellMemory("after a sign-in");
    service.kill();
    service.waitForFinished();
}

struct Measured {
    double took = 1e9, worked = 1e9, stoodStill = 0;
};

template<class Work> Measured measured(int times, Work work, const ServiceBeside *service = nullptr) {
    const auto now = [service] { return used(CLOCK_PROCESS_CPUTIME_ID) - (service ? service->worked() : 0); };
    Measured all;
    all.took = best(times, [&](int i) {
        const double before = now();
        work(i);
        QThreadPool::globalInstance()->waitForDone(); // it frees what was read
        all.worked = std::min(all.worked, now() - before);
    });
    for (int i = times; i < 2 * times; ++i) { // it keeps the event loop busy
        const Standstill standstill;
        work(i);
        all.stoodStill = std::max(all.stoodStill, standstill.milliseconds());
    }
    return all;
}

auto withBus(const QString &text) {
    return [text](const Tour &tour) { return withNoteContent(tour, {.title = "Bus"}, text); };
}

void exchangeWithService(const QString &documents, const QString &tourId) {
    ServiceBeside service;
    const auto tours = openRepository(documents, service.access());
    const auto changeNote = [&](const QString &text) {
        finished(tours->change("1", tourId, withBus(text)));
        finished(tours->syncToCloud("1", tourId));
    };
    changeNote("Its first upload");
    const Measured upload = measured(
        5, [&](int i) { changeNote("Arrives at " + QString::number(i)); }, &service);
    const Measured reading = measured(
        5, [&](int) { finished(tours->refreshTour("1", tourId)); }, &service);
    tellMemory("after the uploads");
    std::printf("a note goes up       %6.0f ms, worked %6.0f ms, stood still %4.1f ms\n", upload.took, upload.worked,
                upload.stoodStill);
    std::printf("the tour is read back %5.0f ms, worked %6.0f ms, stood still %4.1f ms\n", reading.took, reading.worked,
                reading.stoodStill);
}

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    if (QCoreApplication::arguments().contains("--serve")) return serve();
    signIn();
    const QTemporaryDir disk;
    const QStringList files = storeTours(disk.filePath("tours/1"));

    const double parsing = best(3, [&](int) { parseWithQt(files); });
    const Measured listing = measured(3, [&](int) {
        const auto tours = openRepository(disk.path());
        if (finished(tours->getTours("1")).size() != allTours) qFatal("tours are missing");
    });
    std::printf("listing %d tours    %6.0f ms, QJsonDocument %6.0f ms, stood still %4.1f ms\n", allTours, listing.took,
                parsing, listing.stoodStill);

    const auto tours = openRepository(disk.path());
    {
        const auto listed = finished(tours->getTours("1"));
        QCoreApplication::processEvents();
        tellMemory("all tours listed");
    }
    const Shared<Tour> largest = finished(tours->getTour("1", "tour_1760000000000"));
    const double writing =
        best(10, [&](int) { writeFileAtomically(disk.filePath("alone.json"), Json(largest->toMap()).toUtf8()); });
    const Measured changing = measured(
        10, [&](int i) { finished(tours->change("1", largest->id, withBus("Leaves at " + QString::number(i)))); });
    std::printf("one changed note     %6.1f ms, worked %6.1f ms, writing alone %6.1f ms, stood still %4.1f ms\n",
                changing.took, changing.worked, writing, changing.stoodStill);
    exchangeWithService(disk.path(), largest->id);
}
