#include "core/browser/browser_process.h"

#include "core/async/on_worker.h"
#include "core/platform/folders.h"
#include "core/platform/remove_folder.h"

#include <QCoreApplication>
#include <QDir>
#include <QLocalSocket>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>
#include <QThread>

#include <csignal>
#include <fcntl.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

constexpr qsizetype longestMessage = 64'000'000;
const QString profilePrefix = "browser-";

const QStringList switches{"--headless=new",
                           "--remote-debugging-pipe",
                           "--disable-blink-features=AutomationControlled",
                           "--disable-infobars",
                           "--window-size=1920,1080",
                           "--accept-lang=en-US,en", // else the desktop's, in which no reader knows the words
                           "--user-agent=Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like "
                           "Gecko) Chrome/91.0.4472.124 Safari/537.36",
                           "--block-new-web-contents", // no page opens others
                           "--disable-background-networking",
                           "--disable-component-update",
                           "--disable-dev-shm-usage",
                           "--disable-extensions",
                           "--disable-sync",
                           "--mute-audio",
                           "--no-default-browser-check",
                           "--no-first-run",
                           "--password-store=basic"};

QStringList arguments(const BrowserProgram &program, const QString &profile) {
    QStringList all = switches;
    all << "--user-data-dir=" + profile;
    if (!program.hasSandbox) all << "--no-sandbox" << "--disable-setuid-sandbox";
    if (!program.proxy.isEmpty())
        all << "--proxy-server=" + program.proxy.toString() << "--proxy-bypass-list=<-loopback>";
    return all;
}

QString makeProfile(const QString &folder) { // empty when there is no safe place for it
    if (!makePrivateFolder(folder)) return {};
    QTemporaryDir profile(folder + '/' + profilePrefix + QString::number(getpid()) + "-XXXXXX");
    profile.setAutoRemove(false);
    return profile.path();
}

void removeProfile(const QString &path) {
    for (int tries = 0; tries < 50 && !removeFolder(path); ++tries) QThread::msleep(100);
}

// Those of programs that were killed.
void removeOldProfiles(const QString &folder) {
    for (const QString &name : QDir(folder).entryList({profilePrefix + '*'}, QDir::Dirs))
        if (const int owner = name.section('-', 1, 1).toInt(); owner > 0 && ::kill(owner, 0) != 0 && errno == ESRCH)
            removeFolder(folder + '/' + name);
}

QProcessEnvironment withTemporaryFilesIn(const QString &folder) {
    auto environment = QProcessEnvironment::systemEnvironment();
    environment.insert("TMPDIR", folder);
    return environment;
}

// Both ends of a new connection. The browser's end lies above the two numbers that it is to get.
std::pair<int, int> connectedEnds() {
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0) return {-1, -1};
    const int theirs = fcntl(ends[1], F_DUPFD_CLOEXEC, 10);
    ::close(ends[1]);
    return {ends[0], theirs};
}

} // namespace

QString findBrowser() {
    for (const char *name : {"chromium", "chromium-browser", "google-chrome-stable", "google-chrome",
                             "microsoft-edge-stable", "microsoft-edge"})
        if (const QString path = QStandardPaths::findExecutable(name); !path.isEmpty()) return path;
    return {};
}

BrowserProcess::BrowserProcess(const BrowserProgram &program)
    : QObject(QCoreApplication::instance()),
      profile(makeProfile(program.folder)),
      process(new QProcess(this)),
      pipe(new QLocalSocket(this)) {
    const auto [ours, theirs] = connectedEnds();
    pipe->setSocketDescriptor(ours);
    connect(pipe, &QLocalSocket::readyRead, this, &BrowserProcess::read);
    connect(pipe, &QLocalSocket::disconnected, this, &BrowserProcess::ended);
    connect(process, &QProcess::errorOccurred, this, &BrowserProcess::ended);
    connect(process, &QProcess::finished, this, &BrowserProcess::kill);

    process->setStandardOutputFile(QProcess::nullDevice());
    process->setStandardErrorFile(QProcess::nullDevice());
    process->setChildProcessModifier([theirs = theirs] {
        setsid(); // its processes become one group
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(theirs, 3);
        dup2(theirs, 4);
    });
    if (!profile.isEmpty()) {
        runOnPool([folder = program.folder] { removeOldProfiles(folder); });
        process->setProcessEnvironment(withTemporaryFilesIn(profile));
        process->start(program.path, arguments(program, profile));
        group = process->processId();
    }
    ::close(theirs);
}

BrowserProcess::~BrowserProcess() {
    pipe->disconnect(this);
    process->disconnect(this);
    kill();
    process->waitForFinished();
    if (profile.isEmpty()) return;
    if (QCoreApplication::instance())
        runOnPool([path = profile] { removeProfile(path); });
    else // the program ends, and the workers have gone
        removeProfile(profile);
}

void BrowserProcess::send(const QByteArray &message) { pipe->write(message + '\0'); }

void BrowserProcess::close() {
    pipe->disconnect(this);
    process->disconnect(this);
    kill();
    const auto goWhenItHasEnded = [this] {
        if (process->state() == QProcess::NotRunning) deleteLater();
    };
    connect(process, &QProcess::stateChanged, this, goWhenItHasEnded); // one that can't be started is never "finished"
    goWhenItHasEnded();
}

void BrowserProcess::kill() {
    const auto processes = pid_t(std::exchange(group, 0));
    if (processes > 0 && ::kill(-processes, SIGKILL) != 0) process->kill(); // it has just begun and is no group yet
}

void BrowserProcess::read() {
    qsizetype from = unread.size();
    unread += pipe->readAll();
    for (qsizetype end; (end = unread.indexOf('\0', from)) >= 0; from = 0) {
        const QByteArray message = unread.first(end);
        unread.remove(0, end + 1);
        Q_EMIT received(message);
    }
    if (unread.size() > longestMessage) Q_EMIT ended();
}
