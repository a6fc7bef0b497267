#include "app/running_instance.h"

#include "core/platform/folders.h"
#include "core/platform/make_own_folder.h"
#include "core/widgets/shown_window.h"

#include <QCryptographicHash>
#include <QDir>
#include <QLocalSocket>
#include <QWidget>

namespace {

constexpr int attempts = 20; // while the other one starts or closes
constexpr int milliseconds = 500;

QString addressFor(const Folders &folders) {
    const QByteArray data = QCryptographicHash::hash(folders.documents.toUtf8(), QCryptographicHash::Sha256);
    return folders.runtime + "/velquarin-" + QString::fromLatin1(data.toHex().first(16));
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

bool RunningInstance::isOnly() {
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const bool isFree = lock.tryLock(attempt ? milliseconds : 0);
        if (isFree || lock.error() != QLockFile::LockFailedError) return true; // a read-only disk keeps nobody out
        if (showOther()) return false;
    }
    isSilent = true;
    return false;
}

bool RunningInstance::showOther() const {
    QLocalSocket other;
    other.connectToServer(address);
    return other.waitForConnected(milliseconds) && other.waitForReadyRead(milliseconds);
}

void RunningInstance::showWhenAsked(QWidget *window) {
    QLocalServer::removeServer(address); // left by a crash
    server.setSocketOptions(QLocalServer::UserAccessOption);
    server.listen(address);
    QObject::connect(&server, &QLocalServer::newConnection, window, [this, window] {
        QLocalSocket *other = server.nextPendingConnection();
        QObject::connect(other, &QLocalSocket::disconnected, other, &QObject::deleteLater);
        if (window->isVisible()) {
            bringToFront(window);
            other->write("shown");
        }
        other->disconnectFromServer();
    });
}
