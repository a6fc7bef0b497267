// The first day on a new computer with the whole program: its user has 300 tours, 50 of which have 2 MB. What the program
// holds after the sign-in and after the next start (to reach: 200 MB), and what goes over the line: the next start reads
// and sends no tour again. Then 500 words are typed into a note of a large tour, as fast as people do, which sends it once
// a minute (to reach: 50 MB). All takes 25 minutes; a part of it: first_day_benchmark sign-in next-start
#include "app/velquarin_app.h"
#include "core/async/clock.h"
#include "core/async/end_workers.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/presentation/tour_notes_dialog.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/workspace_providers.h"
#include "local_service/local_service.h"
#include "local_service/sample_accounts.h"
#include "local_service/sample_tours.h"
#include "support/fake_platform.h"
#include "support/local_installation.h"
#include "support/shown.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QProcess>
#include <QScopeGuard>
#include <QSettings>
#include <QTemporaryDir>
#include <QTextEdit>

#include <cstdio>
#include <malloc.h>

using namespace std::chrono_literals;

namespace {

constexpr int allTours = 300, largeTours = 50, venuesOfLargeTour = 1800, words = 500;

// ---- the program, a process of its own for each start ----

struct SecretFile : SecretStore { // outlives the process, as the desktop's key store does
    explicit SecretFile(const QString &path) : file(path, QSettings::IniFormat) {}
    QSettings file;

    Task<bool> isAvailable() override { co_return true; }
    Task<std::optional<QString>> read(QString key) override {
        co_return file.contains(key) ? std::optional(file.value(key).toString()) : std::nullopt;
    }
    Task<> write(QString key, QString secret) override {
        file.setValue(key, secret);
        co_return;
    }
    Task<> remove(QString key) override {
        file.remove(key);
        co_return;
    }
};

Task<> until(std::function<bool()> condition) {
    while (!condition()) co_await Clock().delay(100ms);
}

bool hasAllTours(Scope &scope) {
    const TourRefs tours = scope.read(tourListProvider).value();
    return tours.size() == allTours && std::ranges::none_of(tours, &Tour::isSummary) && !scope.read(isSyncingProvider);
}

double worked() { // by all threads, in seconds
    timespec time{};
    clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

void tellMemory(const QString &when) {
    QFile file("/proc/self/statm");
    const qint64 held = file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() * 4096 : 0;
    std::printf("after %-14s %4lld MB held, %lld in use, worked %.1f s\n", qUtf8Printable(when), held >> 20,
                qint64(mallinfo2().uordblks + mallinfo2().hblkhd) >> 20, worked());
    std::fflush(stdout);
}

Task<> typeWord(QPointer<QWidget> field) {
    for (const QChar letter : QStringLiteral("stage ")) {
        for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease}) {
            QKeyEvent key(type, Qt::Key_unknown, Qt::NoModifier, letter);
            if (field) QCoreApplication::sendEvent(field, &key);
        }
        co_await Clock().delay(160ms);
    }
}

Task<> typeNote(Scope &scope, QWidget &window) {
    const TourRefs tours = scope.read(tourListProvider).value();
    const auto venues = [](const Shared<Tour> &tour) { return tour->savedVenues.size(); };
    const QString tourId = (*std::ranges::max_element(tours, {}, venues))->id;
    openTour(scope, tourId);
    co_await Clock().delay(15s);
    (void)TourNotesDialog::show(scope, &window, tourId);
    const auto arrow = [&window] {
        return findShown<QAbstractButton>(window,
                                          [](const auto &each) { return each.accessibleName() == "Show note"; });
    };
    co_await until(arrow);
    arrow()->click();
    co_await until([&window] { return findShown<QTextEdit>(window); });
    QWidget *field = findShown<QTextEdit>(window);
    const double before = worked();
    for (int word = 1; word <= words; ++word) {
        co_await typeWord(field);
        if (word % 12 == 0) co_await Clock().delay(7s); // the next sentence has to be thought of
    }
    co_await Clock().delay(90s);
    std::printf("%d words            worked %.1f s\n", words, worked() - before);
}

Task<> useProgram(Scope &scope, VelquarinApp &window, QString what) {
    if (what == "sign-in") {
        co_await until([&scope] { return scope.read(initialAuthCheckCompleted); });
        co_await scope.notifier(authStateProvider).login(local_service::ownerEmail, local_service::samplePassword);
    }
    co_await until([&scope] { return hasAllTours(scope); });
    co_await Clock().delay(30s); // some things are looked at once more, and memory is tidied up
    if (what == "typing") co_await typeNote(scope, window);
    tellMemory(what);
    window.close();
}

int use(int argc, char **argv) { // --use WHAT FOLDER ADDRESS
    QCoreApplication::setApplicationName("velquarin");
    QApplication application(argc, argv);
    const QStringList arguments = QCoreApplication::arguments();
    const QString folder = arguments[3];
    const auto workersEnd = qScopeGuard([] { (void)endWorkers(); });
    Scope scope;
    scope.provide(secretStoreProvider, std::shared_ptr<SecretStore>(std::make_shared<SecretFile>(folder + "/secrets")));
    scope.provide(notificationsProvider, std::shared_ptr<Notifications>(std::make_shared<FakeNotifications>()));
    scope.provide(foldersProvider, Folders{.documents = folder + "/documents",
                                           .temporary = folder + "/temporary",
                                           .applicationData = folder + "/data",
                                           .runtime = folder});
    scope.provide(installationProvider, localInstallation(arguments[4]));
    VelquarinApp window(scope);
    window.show();
    (void)useProgram(scope, window, arguments[2]);
    return QApplication::exec();
}

// ---- the web service ----

struct Traffic { // of whole tours
    int tours = 0;
    qint64 bytes = 0, compressed = 0;

    void add(const JsonObject &tour) {
        const QByteArray content = Json(tour).toUtf8();
        ++tours;
        bytes += content.size();
        compressed += qCompress(content).size();
    }
};

void addTours(local_service::State &state) {
    const local_service::Account owner{
        .id = 1, .email = local_service::ownerEmail, .displayName = "Mara", .password = local_service::samplePassword};
    state.addAccount(owner);
    for (const JsonObject &each : local_service::manySampleTours(
             {.tours = allTours, .largeTours = largeTours, .venuesOfLargeTour = venuesOfLargeTour},
             QDate::currentDate())) {
        Tour tour = Tour::fromMap(each);
        tour.notes = {shared(TourNote{.title = "Diary", .content = "We left at noon."})};
        state.addTour(owner.id, tour.toJson());
    }
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    if (argc > 4 && QByteArray(argv[1]) == "--use") return use(argc, argv);
    QGuiApplication application(argc, argv);
    local_service::LocalService service(local_service::LocalService::Data::Empty);
    addTours(service.state);
    service.start();
    Traffic read, sent;
    service.state.reading = [&read](const QByteArray &, const JsonObject &tour) { read.add(tour); };
    service.state.uploading = [&sent](const QByteArray &, const JsonObject &tour) { sent.add(tour); };

    const QTemporaryDir disk;
    QStringList parts = QCoreApplication::arguments().mid(1);
    if (parts.isEmpty()) parts = {"sign-in", "next-start", "typing"};
    for (const QString &part : std::as_const(parts)) {
        read = sent = {};
        QProcess program;
        program.setProcessChannelMode(QProcess::ForwardedChannels);
        QEventLoop loop;
        QObject::connect(&program, &QProcess::finished, &loop, &QEventLoop::quit);
        program.start(QCoreApplication::applicationFilePath(), {"--use", part, disk.path(), service.address()});
        loop.exec();
        std::printf("      %-14s %d tours sent, %.1f MB, and %d read, %.1f MB (%.1f where the service compresses)\n",
                    qUtf8Printable(part), sent.tours, double(sent.bytes) / 1e6, read.tours, double(read.bytes) / 1e6,
                    double(read.compressed) / 1e6);
        std::fflush(stdout);
    }
}
