// Kills the program while it stores papers, guest lists, settings and templates. After each start everything that was
// confirmed has to be there, and nothing half:
//     killed_writer 5000                 kills
//     killed_writer 5000 /mnt/small      on a small disk of its own, which it fills now and then
#include "core/async/clock.h"
#include "core/platform/folders.h"
#include "core/platform/installation.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/papers/domain/tour_papers.h"
#include "features/settings/domain/advance_template.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/show_sheets.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_repository_provider.h"

#include <QCoreApplication>
#include <QDirIterator>
#include <QStorageInfo>
#include <QTemporaryDir>

#include <csignal>
#include <random>
#include <sys/wait.h>
#include <unistd.h>

using namespace std::chrono_literals;

namespace {

enum Kind { Contract, Bill, Release, GuestList, Setting, AdvanceForm, ContractForm, kinds };
constexpr const char *names[kinds]{"contracts", "invoices",          "press releases",    "guest lists",
                                   "settings",  "advance templates", "contract templates"};
const QString user = "7", id = "1";

// Each change writes the next number, in texts of different lengths.
QString textOf(int number) { return QString("%1;").arg(number).repeated(1 + number % 400); }
int numberIn(const QString &text) { // -1 when the text isn't whole
    const int number = text.section(';', 0, 0).toInt();
    return text == textOf(number) ? number : -1;
}

struct Word { // of the writer to its killer
    enum What { Found, Begun, Stored, Refused } what;
    int kind, number;
};

// ---- the writer ----

class Writer : public QObject {
public:
    Writer(const QString &folder, int out) : out(out) {
        scope.provide(foldersProvider, Folders{.documents = folder + "/documents",
                                               .temporary = folder + "/temporary",
                                               .applicationData = folder + "/data",
                                               .runtime = folder});
        scope.provide(installationProvider, Installation{.site = QUrl("http://127.0.0.1:9")}); // nobody answers there
        scope.provide(signedInUserProvider, std::optional(AppUser()));
        scope.provide(signedInUserIdProvider, user);
        scope.provide(settingsAccountProvider, SettingsAccount{user, user});
        repository = scope.read(tourRepositoryProvider);
        scope.watch(settingsProvider, this, [](const auto &) {});
        scope.watch(customTemplatesProvider, this, [](const auto &) {});
    }

    Task<> run() {
        co_await openTour();
        tellTour(*co_await repository->getTour(user, tourId));
        co_await tellSettings();
        for (int kind = 0; kind < kinds; ++kind) (void)writeOn(kind);
    }

private:
    void tell(Word::What what, int kind, int number) {
        if (what == Word::Found) last[kind] = number;
        const Word word{what, kind, number};
        if (write(out, &word, sizeof word) != sizeof word) _exit(1);
    }

    Task<> openTour() {
        const auto tours = co_await repository->getTours(user);
        tourId = tours.isEmpty() ? (co_await repository->createTour(user, {{"name", "North"}}))->id : tours.first()->id;
        co_await repository->change(user, tourId, [](Tour tour) {
            if (!tour.documents.isEmpty()) return tour;
            tour.documents << shared(SavedDocument{.id = 1, .content = textOf(0)});
            tour.invoices << shared(Invoice{.invoiceNumber = id, .notes = textOf(0)});
            tour.savedPressReleases << shared(SavedPressRelease{.id = 1, .content = textOf(0)});
            tour.savedVenues << shared(withGuest(Venue{.venueId = id}, textOf(0)));
            return tour;
        });
    }

    static Venue withGuest(Venue venue, const QString &name) {
        venue.confirmedSchedule = shared(ShowSchedule{.guestList = {shared(GuestEntry{.id = id, .name = name})}});
        return venue;
    }

    void tellTour(const Tour &tour) {
        tell(Word::Found, Contract, numberIn(tour.documents.first()->content));
        tell(Word::Found, Bill, numberIn(tour.invoices.first()->notes));
        tell(Word::Found, Release, numberIn(tour.savedPressReleases.first()->content));
        tell(Word::Found, GuestList, numberIn(tour.savedVenues.first()->confirmedSchedule->guestList.first()->name));
    }

    Task<> tellSettings() {
        if (!scope.read(settingsProvider).hasValue()) scope.notifier(settingsProvider).loadSettings();
        const AppSettings settings = scope.read(settingsProvider).value();
        const bool isNew = settings.vehicleType == AppSettings().vehicleType;
        tell(Word::Found, Setting, isNew ? 0 : numberIn(settings.vehicleType));
        const auto form = advanceForm();
        tell(Word::Found, AdvanceForm, form ? numberIn(form->name) : 0);
        co_await scope.notifier(customTemplatesProvider).edit([](CustomTemplates latest) { return latest; });
        const auto contracts = scope.read(customTemplatesProvider).value().contracts;
        tell(Word::Found, ContractForm, contracts.isEmpty() ? 0 : numberIn(contracts.first()->content));
    }

    Shared<AdvanceTemplate> advanceForm() {
        for (const auto &form : scope.read(settingsProvider).value().advanceTemplates)
            if (form->id == id) return form;
        return {};
    }

    Task<> writeOn(int kind) {
        for (int number = last[kind] + 1;; ++number) {
            tell(Word::Begun, kind, number);
            const Task<> storing = store(kind, textOf(number));
            co_await storing.finish();
            bool isStored = true;
            try {
                storing.result();
            } catch (const std::exception &) {
                isStored = false;
            }
            tell(isStored ? Word::Stored : Word::Refused, kind, number);
            if (!isStored) co_await scope.read(clockProvider)->delay(1ms);
        }
    }

    Task<> store(int kind, QString text) {
        SettingsNotifier &settings = scope.notifier(settingsProvider);
        if (kind == Setting) return settings.kept(settings.setVehicleType(text));
        if (kind == AdvanceForm) {
            const AdvanceTemplate form{.id = id, .name = text};
            return settings.kept(advanceForm() ? settings.updateAdvanceTemplate(form)
                                               : settings.addAdvanceTemplate(form));
        }
        if (kind == ContractForm)
            return scope.notifier(customTemplatesProvider).edit([text](CustomTemplates latest) {
                return withContractTemplate(latest,
                                            {.id = id, .name = "Rider", .parentCategory = "Own", .content = text});
            });
        return storeInTour(kind, text);
    }

    Task<> storeInTour(int kind, QString text) {
        co_await repository->change(user, tourId, [kind, text](Tour tour) {
            const auto write = [&text](auto &paper) { paper.content = text; };
            if (kind == Contract) return withContract(tour, keyOf(*tour.documents.first()), write);
            if (kind == Release) return withRelease(tour, keyOf(*tour.savedPressReleases.first()), write);
            if (kind == Bill)
                return withInvoice(tour, keyOf(*tour.invoices.first()), [&text](Invoice &bill) { bill.notes = text; });
            tour.savedVenues[0] = shared(withGuest(*tour.savedVenues.first(), text));
            return tour;
        });
    }

    Scope scope;
    std::shared_ptr<TourRepository> repository;
    QString tourId;
    int last[kinds] = {};
    const int out;
};

int writeUntilKilled(int argc, char **argv, const QString &folder, int out) {
    QCoreApplication application(argc, argv);
    if (!freopen("/dev/null", "w", stderr)) return 1; // what it logs
    Writer writer(folder, out);
    (void)writer.run();
    return QCoreApplication::exec();
}

// ---- its killer ----

void leaveRoom(const QString &folder, qint64 bytes) {
    QFile filler(folder + "/filler"), room(folder + "/room");
    if (!filler.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) return;
    if (!room.open(QIODevice::WriteOnly | QIODevice::Unbuffered)) return;
    room.write(QByteArray(bytes, 'x'));
    const QByteArray block(4096, 'x');
    while (filler.write(block) == block.size()) {
    }
    room.remove();
}

constexpr qint64 largestDisk = 1'000'000'000;

struct Account { // of one kind
    int begun = 0, stored = 0;
};

class Killer {
public:
    int faults = 0, refusals = 0;
    std::array<Account, kinds> accounts;

    void hear(const Word &word) {
        Account &known = accounts[size_t(word.kind)];
        if (word.what == Word::Begun) known.begun = word.number;
        if (word.what == Word::Stored) known.stored = word.number;
        if (word.what == Word::Refused) ++refusals;
        if (word.what != Word::Found) return;
        if (word.number < known.stored || word.number > known.begun) {
            ++faults;
            printf("%s: found %d, stored %d, begun %d\n", names[word.kind], word.number, known.stored, known.begun);
        }
        known = {word.number, word.number};
    }
};

} // namespace

int main(int argc, char **argv) {
    const int kills = argc > 1 ? atoi(argv[1]) : 1000;
    const bool isSmall = argc > 2;
    if (isSmall && QStorageInfo(argv[2]).bytesTotal() > largestDisk) {
        printf("%s lies on a large disk, which would be filled.\n", argv[2]);
        return 1;
    }
    const QTemporaryDir disk(isSmall ? QString(argv[2]) + "/XXXXXX" : QString());
    std::mt19937 random{std::random_device()()};
    Killer killer;
    for (int kill = 0; kill < kills; ++kill) {
        QFile::remove(disk.filePath("filler"));
        if (isSmall && random() % 2) leaveRoom(disk.path(), random() % 30'000);
        int ends[2];
        if (pipe(ends) != 0) return 1;
        const pid_t writer = fork(); // before anything of Qt has begun
        if (writer == 0) return writeUntilKilled(argc, argv, disk.path(), ends[1]);
        close(ends[1]);
        usleep(5000 + random() % 115'000);
        ::kill(writer, SIGKILL);
        int end = 0;
        waitpid(writer, &end, 0);
        if (!WIFSIGNALED(end) || WTERMSIG(end) != SIGKILL) ++killer.faults, printf("It ended by itself: %x\n", end);
        for (Word word; read(ends[0], &word, sizeof word) == sizeof word;) killer.hear(word);
        close(ends[0]);
    }
    for (QDirIterator files(disk.path(), QDir::Files, QDirIterator::Subdirectories); files.hasNext();)
        if (const QString path = files.next(); path.contains(".damaged-"))
            ++killer.faults, printf("%s\n", qPrintable(path));
    for (int kind = 0; kind < kinds; ++kind)
        printf("%s: %d times\n", names[kind], killer.accounts[size_t(kind)].stored);
    printf("%d kills, %d refusals of a full disk, %d faults\n", kills, killer.refusals, killer.faults);
    return killer.faults > 0;
}
