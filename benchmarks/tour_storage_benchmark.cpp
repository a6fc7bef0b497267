// A tree of 300 tours, 20 of which hold 2,000 venues: listing all of them beside parsing the same files with
// QJsonDocument, and one changed note in the largest tour beside writing that file. Meanwhile the event loop must go
// on: the longest time that it stood still is told too.
#include "core/platform/atomic_file.h"
#include "features/tours/data/tour_repository.h"
#include "generated_tour.h"

#include <QElapsedTimer>
#include <QJsonDocument>
#include <QTemporaryDir>
#include <QTimer>

#include <cstdio>

namespace {

constexpr int allTours = 300, largeTours = 20, venues = 2000;

// How long the event loop ran without coming back.
class Standstill {
public:
    Standstill() {
        sinceLast.start();
        QObject::connect(&timer, &QTimer::timeout, &timer, [this] {
            longest = std::max(longest, sinceLast.nsecsElapsed());
            sinceLast.start();
        });
        timer.start(0);
    }
    double milliseconds() const { return double(longest) / 1e6; }

private:
    QTimer timer;
    QElapsedTimer sinceLast;
    qint64 longest = 0;
};

template<class T> T finished(Task<T> task) {
    while (!task.ready()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    return task.result();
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

std::unique_ptr<TourRepository> openRepository(const QString &documents) {
    const auto clock = std::make_shared<Clock>();
    const auto nobody = [] { return QString(); };
    return std::make_unique<TourRepository>(TourRepository::Needs{
        .api = std::make_shared<ApiService>(ApiService::Needs{.clock = clock}),
        .clock = clock,
        .documents = documents,
        .signedInUserId = nobody,
        .actingUserId = nobody,
    });
}

} // namespace

int main(int argc, char **argv) {
    QCoreApplication application(argc, argv);
    const QTemporaryDir disk;
    const QStringList files = storeTours(disk.filePath("tours/1"));

    double stoodStill = 0;
    const double parsing = best(3, [&](int) { parseWithQt(files); });
    const double listing = best(3, [&](int) {
        const Standstill standstill;
        const auto repository = openRepository(disk.path());
        if (finished(repository->getTours("1")).size() != allTours) qFatal("tours are missing");
        stoodStill = std::max(stoodStill, standstill.milliseconds());
    });
    std::printf("listing %d tours    %6.0f ms, QJsonDocument %6.0f ms, stood still %4.1f ms\n", allTours, listing,
                parsing, stoodStill);

    const auto repository = openRepository(disk.path());
    const Shared<Tour> largest = finished(repository->getTour("1", "tour_1760000000000"));
    const double writing =
        best(10, [&](int) { writeFileAtomically(disk.filePath("alone.json"), Json(largest->toMap()).toUtf8()); });
    stoodStill = 0;
    const double changing = best(10, [&](int i) {
        const Standstill standstill;
        finished(repository->updateTourNote("1", largest->id, "Bus", "Leaves at " + QString::number(i)));
        stoodStill = std::max(stoodStill, standstill.milliseconds());
    });
    std::printf("one changed note     %6.1f ms, writing alone %6.1f ms, stood still %4.1f ms\n", changing, writing,
                stoodStill);
}
