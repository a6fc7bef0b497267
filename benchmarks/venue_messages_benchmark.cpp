// The e-mails of a venue: a thread of 500 messages that opens, one keystroke in an answer to it, and a look into the
// mailbox that brings no news.
#include "core/theme/apply_theme.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/mail/presentation/venue_messages_screen.h"
#include "features/mail/providers/venue_messages_notifier.h"
#include "features/tours/domain/venue.h"
#include "local_service/local_service.h"
#include "measure.h"
#include "settled_window.h"
#include "standstill.h"
#include "support/fake_platform.h"
#include "support/local_installation.h"

#include <QtWidgets>

namespace {

const QString email = "booking@hall.example";

void fill(local_service::State &state, const QString &thread, int messages) {
    for (int i = 0; i < messages; ++i) {
        local_service::Mail mail{.id = thread + '-' + QString::number(i), .thread = thread, .subject = "Friday"};
        mail.from = i % 2 ? "mara@lindqvist-touring.example" : email;
        mail.to = i % 2 ? email : "mara@lindqvist-touring.example";
        mail.sentAt = 1'770'000'000'000 + i * 60'000LL;
        for (int line = 0; line <= i % 12; ++line)
            mail.html +=
                "The stage is 8 by 6 metres, the rest is on harbour-hall.example/technical. See you there!<br>";
        state.mails << mail;
    }
}

struct Paints : QObject { // of all widgets
    int number = 0;
    bool eventFilter(QObject *, QEvent *event) override {
        number += event->type() == QEvent::Paint;
        return false;
    }
};

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    applyTheme(AppTheme::dark());
    local_service::LocalService service(local_service::LocalService::Data::Empty);
    service.start();
    fill(service.state, "long", 500);
    for (int i = 0; i < 49; ++i) fill(service.state, "short" + QString::number(i), 3);

    Scope scope;
    FakePlatform machine(scope);
    scope.provide(installationProvider, localInstallation(service.address()));
    machine.secrets->secrets["gmail_windows_credentials"] =
        R"({"access_token": "mail-1", "refresh_token": "renew-1", "expiry": "2099-01-01T00:00:00.000Z"})";
    AppUser user;
    user.id = "1";
    scope.provide(authStateProvider, AuthState::loaded(user));

    SettledWindow window;
    window.resize(1400, 900);
    (new QVBoxLayout(&window))
        ->addWidget(new VenueMessagesScreen(scope, "tour", shared(Venue{.venueName = "Hall", .contactEmail = email})));
    window.show();
    const auto provider = venueMessagesProvider(conversationWith(email, "tour"));
    QElapsedTimer timer;
    timer.start();
    {
        const Standstill standstill;
        while (scope.read(provider).threads.isEmpty()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
        qInfo("%-32s %5.0f ms   the window stood still for %.1f ms", "50 threads are loaded", double(timer.elapsed()),
              standstill.milliseconds());
    }

    auto &messages = scope.notifier(provider);
    measure("500 messages open", 20, 100, [&](int i) { messages.selectThread(i % 2 ? "long" : "short1"); });
    measure("one key in the answer", 60, 16, [&](int i) { messages.setText(QString(i, 'x')); });
    const auto lists = window.findChildren<QScrollArea *>();
    auto *bar = (*std::ranges::max_element(lists, {}, [](QScrollArea *each) {
                    return each->verticalScrollBar()->maximum();
                }))->verticalScrollBar();
    measure("scrolling by a page", 40, 16, [bar](int) { bar->setValue(bar->value() + 600); });

    Paints paints;
    application.installEventFilter(&paints);
    for (int before = -1, round = 0; before != paints.number && round < 50; ++round) { // what was scrolled into sight
        before = paints.number;
        for (int turn = 0; turn < 4; ++turn) QCoreApplication::processEvents();
    }
    paints.number = 0;
    service.forgetRequests();
    finished(messages.checkForNews());
    for (int turn = 0; turn < 9; ++turn) QCoreApplication::processEvents();
    qInfo("%-32s %d request (of 1), %d widgets painted (of 0)", "a look without news", int(service.requests().size()),
          paints.number);
}
