#include "app/running_instance.h"

#include "core/platform/activation_token.h"
#include "core/platform/folders.h"
#include "core/platform/make_own_folder.h"
#include "core/widgets/shown_window.h"

#include <QCryptographicHash>
#include <QDir>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QWidget>

namespace {

constexpr int attempts = 20; // while the other one starts or closes
constexpr int milliseconds = 500;
constexpr qint64 longestQuestion = 10'000;
constexpr char shown[] = "shown";

QString addressFor(const Folders &folders) {
    const QByteArray data = QCryptographicHash::hash(folders.documents.toUtf8(), QCryptographicHash::Sha256);
    return folders.runtime + "/velquarin-" + QString::fromLatin1(data.toHex().first(16));
}

// The user may have several on one computer: at another seat, or from afar.
struct Session {
    QString wayland = qEnvironmentVariable("WAYLAND_DISPLAY");
    QString x11 = qEnvironmentVariable("DISPLAY").remove(QRegularExpression("\\.\\d+$")); // the screen

    // Wayland's have both names, and a program may know only one of them.
    bool isSameAs(const Session &other) const {
        const bool isEither = (!wayland.isEmpty() && wayland == other.wayland) || (!x11.isEmpty() && x11 == other.x11);
        return isEither || (wayland == other.wayland && x11 == other.x11);
    }
    QString place() const {
        const QString display = "display " + (x11.isEmpty() ? wayland : x11);
        const bool isRemote = !x11.startsWith(':') && !x11.isEmpty();
        if (isRemote || qEnvironmentVariableIsSet("XRDP_SESSION") || qEnvironmentVariableIsSet("VNCDESKTOP"))
            return "in a remote session, on " + display;
        return qEnvironmentVariableIsSet("XDG_SEAT") ? "at the screen of this computer, on " + display
                                                     : "on " + display;
    }
};

QByteArray answerTo(const QList<QByteArray> &question, const Session &own, QWidget *window) {
    if (!own.isSameAs({question[0], question[1]})) return own.place().toUtf8();
    keepActivationToken(question[2]);
    bringToFront(window);
    return shown;
}

QString lockIn(const QString &folder) {
    makeOwnFolder(folder);
    return folder + "/running.lock";
}

} // namespace

RunningInstance::RunningInstance(const Folders &folders)
    : address(addressFor(folders)), lock(lockIn(folders.documents + "/velquarin")) {
    lock.setStaleLockTime(1); // what a crash left can be taken at once; what is held can't be taken at any age
}

bool RunningInstance::isOnly(const QByteArray &activationToken) {
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const bool isFree = lock.tryLock(attempt ? milliseconds : 0);
        if (isFree || lock.error() != QLockFile::LockFailedError) return true; // a read-only disk keeps nobody out
        if (showOther(activationToken)) return false;
    }
    whyUnseen = "Velquarin is already running, but its window can't be shown here.\n\nIt may be open in another "
                "session on this computer, or it has stopped responding. Close it there and start it again.";
    return false;
}

bool RunningInstance::showOther(const QByteArray &activationToken) {
    QLocalSocket other;
    other.connectToServer(address);
    if (!other.waitForConnected(milliseconds)) return false;
    const Session session;
    other.write(session.wayland.toUtf8() + '\n' + session.x11.toUtf8() + '\n' + activationToken + '\n');
    if (!other.waitForReadyRead(milliseconds)) return false;
    if (const QString place = QString::fromUtf8(other.readAll()); place != shown)
        whyUnseen = "Velquarin is already open in another session of yours, " + place +
                    ".\n\nGo on there, or close it there and start it here again.";
    return true;
}

void RunningInstance::showWhenAsked(QWidget *window) {
    QLocalServer::removeServer(address); // left by a crash
    server.setSocketOptions(QLocalServer::UserAccessOption);
    server.listen(address);
    QObject::connect(&server, &QLocalServer::newConnection, window, [this, own = Session(), window] {
        QLocalSocket *other = server.nextPendingConnection();
        QObject::connect(other, &QLocalSocket::disconnected, other, &QObject::deleteLater);
        const auto answer = [other, own, window] {
            if (other->peek(longestQuestion).count('\n') < 3) return;
            const QList<QByteArray> question = other->readAll().split('\n');
            if (window->isVisible()) other->write(answerTo(question, own, window));
            other->disconnectFromServer();
        };
        QObject::connect(other, &QLocalSocket::readyRead, window, answer);
        answer();
    });
}
