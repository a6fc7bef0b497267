// Plays histories that nobody thought of: a user changes his settings and artists at two machines, with answers that
// come late or never, lost connections, restarts, and windows and forms that have been open since the morning. At the end
// both machines and the web service have the same, and of everything the value that was last chosen at one of the
// machines, an artist's name and biography each for itself: nothing is gone that nobody removed.
//
//     HISTORIES=2000 build/test/tests/velquarin_tests --file=settings_histories_test.cpp     many more than usual
//     FIRST=2001 HISTORIES=2000 ...               the next ones
//     HISTORY=417 ...                              one of them again, with all that the application logs
//     HISTORY=417 STEPS=20 ...                     only its beginning
#include "core/providers/api_service_provider.h"
#include "core/providers/last_return_provider.h"
#include "features/artists/domain/artist.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/domain/advance_template.h"
#include "features/settings/providers/settings_notifier.h"
#include "local_service/local_service.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/histories.h"
#include "support/run_loop.h"

#include <QRandomGenerator>
#include <gtest/gtest.h>

using namespace std::chrono_literals;

namespace {

using local_service::Fault;
using local_service::LocalService;
using Random = QRandomGenerator;

constexpr int stepsOfHistory = 40;
constexpr auto untilAllHaveLooked = 15s; // once more, whether what they sent is still there

struct Choice {
    QString key;
    Task<> (*choose)(SettingsNotifier &settings, int step);
};
const QList<Choice> &choices() { // two that only the studio changes, two of the laptop, two of both
    static const QList<Choice> all{
        {AppSettings::keyOf(&AppSettings::vehicleType),
         [](SettingsNotifier &settings, int step) { return settings.setVehicleType("Van " + QString::number(step)); }},
        {AppSettings::keyOf(&AppSettings::allowPlan),
         [](SettingsNotifier &settings, int step) { return settings.setAllowPlan(step % 2); }},
        {AppSettings::keyOf(&AppSettings::fuelPrice),
         [](SettingsNotifier &settings, int step) { return settings.setFuelPrice(step + 0.5); }},
        {AppSettings::keyOf(&AppSettings::isReadOnlyMode),
         [](SettingsNotifier &settings, int step) { return settings.setReadOnlyMode(step % 2); }},
        {AppSettings::keyOf(&AppSettings::dateFormat),
         [](SettingsNotifier &settings, int step) { return settings.setDateFormat("d MMM " + QString::number(step)); }},
        {AppSettings::keyOf(&AppSettings::emailProvider),
         [](SettingsNotifier &settings, int step) { return settings.setEmailProvider(QString::number(step)); }},
    };
    return all;
}

// A machine of the user. What it keeps outlives a restart.
class Desk {
public:
    Desk(QString name, int place) : name(std::move(name)), place(place) {}

    void start(const LocalService &service, const ApiSession::User &user) {
        form.reset();
        program.reset();
        program = std::make_unique<Program>();
        Scope &scope = program->scope;
        scope.provide(preferencesProvider, preferences);
        scope.provide(clockProvider, clock);
        AppUser known;
        known.id = user.id;
        known.token = user.token;
        scope.provide(authStateProvider, AuthState::loaded(known));
        const auto session = [this, user] { return isOnline ? std::optional(user) : std::nullopt; };
        scope.provide(apiServiceProvider, std::make_shared<ApiService>(ApiService::Needs{
                                              .installation = {.site = QUrl(service.address())},
                                              .session = {.user = session, .actingUserId = [user] { return user.id; }},
                                              .connectivity = program->platform.connectivity,
                                              .clock = clock}));
        settings();
        setOnline(isOnline);
    }
    void comeBack() { program->scope.write(lastReturnProvider, clock->instant()); }
    void setOnline(bool is) { // else its requests are refused
        isOnline = is;
        program->platform.connectivity->change(is ? Connections{Connection::Wifi} : Connections());
    }
    SettingsNotifier &settings() { return program->scope.notifier(settingsProvider); }
    AppSettings shown() { return program->scope.read(settingsProvider).value(); }

    const QString name;
    const int place;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>();
    bool isOnline = true;
    bool hasLooked = false;     // once more at all that it has sent
    std::optional<Artist> form; // is open, and shows him as he was then

private:
    struct Program {
        Scope scope;
        FakePlatform platform{scope};
    };
    const std::shared_ptr<KeyValueStore> preferences = std::make_shared<FakeKeyValueStore>();
    std::unique_ptr<Program> program;
};

class SettingsHistory {
public:
    SettingsHistory(int seed, bool isChatty) : seed(quint32(seed)), isChatty(isChatty) {
        service.start();
        const qint64 id = service.state.addAccount({.email = "owner@example.com"}).id;
        user = {QString::number(id), service.state.tokens.issue(id)};
        for (Desk &desk : desks) desk.start(service, user);
        for (Desk &desk : desks) {
            (void)desk.settings().restoreSettingsFromCloud();
            settle();
            (void)desk.settings().completeOnboarding();
            settle();
        }
    }

    void play(int step);
    QStringList end(); // what is wrong then

private:
    void say(const QString &what) const {
        if (isChatty) qInfo().noquote() << "=====" << what;
    }
    void settle();
    void pass();
    void changeArtists(Desk &desk, Random &random, int step);
    void writeOf(Desk &desk, Artist before, Random &random, int step);
    void archive(Desk &desk, const Artist &artist);
    void changeTemplate(Desk &desk, Random &random, int step);
    void changeSetting(Desk &desk, Random &random, int step);
    void remember(const Desk &desk, const QString &what, const Json &value);
    void changeSlowly(Desk &desk, Random &random, int step);
    void fail(Random &random);
    void comeOrGo(Desk &desk, Random &random);
    void restart(Desk &desk);
    Json stored(const QString &what);
    QStringList faultsOfArtists();

    const quint32 seed;
    const bool isChatty;
    LocalService service{LocalService::Data::Empty};
    ApiSession::User user;
    Desk desks[2]{{"studio", 0}, {"laptop", 1}};
    // After a disturbance one machine may send over what the other has just sent, which then sends it once more. If that
    // is gone, too, within seconds, it can't be told from what somebody means. So there is one disturbance at a time.
    bool wasDisturbed = false;
    bool isStuck = false;
    QMap<QString, QMap<QString, Json>> latest; // by setting, or field of an artist, and by who chose it
    QSet<QString> artists, deletedArtists;
};

// Until nothing happens any more but what waits for the web service or the clock. Each desk has one exchange with the web
// service at a time; another one begins when all before are done.
void SettingsHistory::settle() {
    if (isStuck) return;
    runPending();
    const Task<> ends[] = {desks[0].settings().syncToCloud(), desks[1].settings().syncToCloud()};
    isStuck = !runUntil(
        [&] { return std::ranges::count_if(ends, [](const auto &end) { return !end.ready(); }) == service.held(); },
        10s);
}

// Everything that was under way arrives before.
void SettingsHistory::pass() {
    service.heal();
    settle();
    for (Desk &desk : desks) {
        desk.clock->advance(untilAllHaveLooked);
        settle();
        desk.hasLooked |= desk.isOnline;
    }
    wasDisturbed &= !desks[0].isOnline || !desks[1].isOnline;
}

void SettingsHistory::remember(const Desk &desk, const QString &what, const Json &value) {
    say("    " + what + ": " + value.text());
    latest[what][desk.name] = value;
}

void SettingsHistory::changeArtists(Desk &desk, Random &random, int step) {
    const auto known = desk.shown().artists;
    const int chance = random.bounded(8);
    if (desk.form && chance < 3) return writeOf(desk, *std::exchange(desk.form, {}), random, step);
    if (known.isEmpty() || chance == 3) {
        Artist artist;
        artist.id = "artist " + QString::number(step);
        artists << artist.id;
        return writeOf(desk, artist, random, step);
    }
    const Artist artist = *known[random.bounded(int(known.size()))];
    if (chance == 4) {
        say("    deletes " + artist.id);
        deletedArtists << artist.id;
        return (void)desk.settings().deleteArtist(artist.id);
    }
    if (chance == 5) return archive(desk, artist);
    if (chance == 6) return void(desk.form = artist);
    writeOf(desk, artist, random, step);
}

void SettingsHistory::writeOf(Desk &desk, Artist before, Random &random, int step) {
    Artist artist = before;
    const QString text = "Text " + QString::number(step);
    if (artist.name.isEmpty() || random.bounded(2)) {
        artist.name = text;
        remember(desk, artist.id + "/name", text);
    } else {
        artist.bio = text;
        remember(desk, artist.id + "/bio", text);
    }
    (void)desk.settings().updateArtist(artist, before);
}

void SettingsHistory::archive(Desk &desk, const Artist &artist) {
    remember(desk, artist.id + "/isArchived", !artist.isArchived);
    (void)(artist.isArchived ? desk.settings().restoreArtist(artist.id) : desk.settings().archiveArtist(artist));
}

void SettingsHistory::changeTemplate(Desk &desk, Random &random, int step) {
    const QString text = "Form " + QString::number(step);
    AdvanceTemplate form{"form " + QString::number(random.bounded(2)), text, {shared(AdvanceSection::create(text))}};
    const auto known = desk.shown().advanceTemplates;
    const bool isKnown = std::ranges::any_of(known, [&form](const auto &each) { return each->id == form.id; });
    remember(desk, form.id, form.toMap());
    (void)(isKnown ? desk.settings().updateAdvanceTemplate(form) : desk.settings().addAdvanceTemplate(form));
}

void SettingsHistory::changeSetting(Desk &desk, Random &random, int step) {
    const int owner = random.bounded(3) ? desk.place : 2;
    const Choice &choice = choices()[2 * owner + random.bounded(2)];
    (void)choice.choose(desk.settings(), step);
    remember(desk, choice.key, desk.shown().toMap()[choice.key]);
}

void SettingsHistory::changeSlowly(Desk &desk, Random &random, int step) {
    static const QStringList routes{"GET user-settings", "GET user-settings", "POST user-settings", "POST artists"};
    if (!desk.isOnline || std::exchange(wasDisturbed, true)) return;
    service.fail(routes[random.bounded(int(routes.size()))],
                 {.held = true, .late = random.bounded(2) == 1, .times = 1});
    changeSetting(desk, random, step);
}

void SettingsHistory::fail(Random &random) {
    if (std::exchange(wasDisturbed, true)) return;
    static const QStringList routes{"GET user-settings", "POST user-settings", "POST artists", "DELETE artists/{}"};
    static const QList<Fault> faults{
        {.status = 503}, {.status = 500, .takesEffect = true}, {.delivery = Fault::Half, .takesEffect = true}};
    service.fail(routes[random.bounded(int(routes.size()))], faults[random.bounded(int(faults.size()))]);
}

void SettingsHistory::comeOrGo(Desk &desk, Random &random) {
    if (desk.isOnline && random.bounded(2)) pass();
    desk.setOnline(!desk.isOnline);
}

// What was sent in the last seconds is not looked at again by a program that was closed.
void SettingsHistory::restart(Desk &desk) {
    pass();
    if (!desk.hasLooked) return;
    desk.start(service, user);
    (void)desk.settings().restoreSettingsFromCloud();
}

void SettingsHistory::play(int step) {
    Random random(seed * 1000 + quint32(step));
    Desk &desk = desks[random.bounded(2)];
    const int chance = random.bounded(100);
    auto is = [chance, before = 0](int per) mutable { return chance < (before += per); };
    const auto tell = [&](const QString &what) { say(QString::number(step) + " " + desk.name + ": " + what); };
    if (!desk.isOnline && random.bounded(4) == 0) {
        tell("comes online");
        comeOrGo(desk, random);
    } else if (is(32)) {
        tell("changes the artists");
        changeArtists(desk, random, step);
    } else if (is(20)) {
        tell("changes a setting");
        changeSetting(desk, random, step);
    } else if (is(6)) {
        tell("changes a form");
        changeTemplate(desk, random, step);
    } else if (is(8)) {
        tell("comes back to the window");
        desk.comeBack();
    } else if (is(11)) {
        tell("changes a setting, and the answer is late");
        changeSlowly(desk, random, step);
    } else if (is(4)) {
        tell("the web service fails");
        fail(random);
    } else if (is(6)) {
        tell("the web service answers again");
        service.heal();
    } else if (is(4)) {
        tell("comes or goes");
        comeOrGo(desk, random);
    } else if (is(3)) {
        tell("restarts");
        restart(desk);
    } else {
        tell("time passes");
        pass();
        return;
    }
    settle();
    for (Desk &each : desks) each.hasLooked &= !each.isOnline;
}

Json SettingsHistory::stored(const QString &what) {
    const JsonObject &document = service.state.accounts.first().settings;
    const QStringList place = what.split('/');
    const QString list = what.startsWith("artist ") ? "artists" : what.startsWith("form ") ? "advanceTemplates" : "";
    if (list.isEmpty()) return document[what];
    for (const Json &record : document[list].list())
        if (record[u"id"] == Json(place[0])) return place.size() == 1 ? record : record[place[1]];
    return {};
}

// Who is deleted at one machine and edited at the other comes back as a whole, or not at all.
QStringList SettingsHistory::faultsOfArtists() {
    QStringList faults;
    for (const QString &id : std::as_const(artists)) {
        const Json artist = stored(id);
        const bool isGone = artist.isNull() && !deletedArtists.contains(id);
        if (isGone || (artist.isMap() && artist[u"name"].toString().isEmpty())) faults << id + " is " + artist.text();
    }
    return faults;
}

QStringList SettingsHistory::end() {
    say("the end");
    service.heal();
    settle();
    for (Desk &desk : desks) {
        if (!desk.isOnline) desk.setOnline(true);
        settle();
    }
    for (int round = 0; round < 3; ++round) {
        pass();
        for (Desk &desk : desks) {
            (void)desk.settings().restoreSettingsFromCloud();
            settle();
        }
    }
    if (isStuck) return {"an exchange with the web service never ended"};

    QStringList faults = faultsOfArtists();
    for (Desk &desk : desks)
        for (const auto &[key, value] : desk.shown().toMap())
            if (const Json there = service.state.accounts.first().settings[key]; value != there)
                faults << key + " at " + desk.name + ": " + value.text() + "\n    there: " + there.text();
    for (const auto &[what, values] : latest.asKeyValueRange()) {
        if (deletedArtists.contains(what.section('/', 0, 0))) continue;
        if (const Json is = stored(what); !values.values().contains(is)) {
            faults << what + " is " + is.text();
            for (const auto &[who, value] : values.asKeyValueRange())
                faults << "    last chosen by " + who + ": " + value.text();
        }
    }
    return faults;
}

QStringList playSettings(int seed, int steps, bool isChatty = false) {
    SettingsHistory history(seed, isChatty);
    for (int step = 1; step <= steps; ++step) history.play(step);
    return history.end();
}

} // namespace

TEST(SettingsHistories, NothingIsLostWhateverHappens) {
    const int only = chosenNumber("HISTORY", 0), steps = chosenNumber("STEPS", stepsOfHistory);
    const int first = only ? only : chosenNumber("FIRST", 1), count = only ? 1 : chosenNumber("HISTORIES", 12);
    beQuiet(!only);
    for (int seed = first; seed < first + count; ++seed) {
        const QStringList faults = playSettings(seed, steps, only);
        EXPECT_TRUE(faults.isEmpty()) << "HISTORY=" << seed << "\n" << qPrintable(faults.join('\n'));
    }
    beQuiet(false);
}
