#include "core/log/log_service.h"

#include "core/async/on_worker.h"
#include "core/platform/atomic_file.h"

namespace {

constexpr size_t limit = 1000;

std::atomic<LogService *> listening = nullptr;
std::atomic<QtMessageHandler> before = nullptr;

void hear(QtMsgType type, const QMessageLogContext &context, const QString &message) {
    if (const auto handler = before.load()) handler(type, context, message);
    if (auto *service = listening.load()) service->log(message);
}

} // namespace

LogService::LogService(std::shared_ptr<Clock> clock, Folders folders)
    : clock(std::move(clock)), folders(std::move(folders)) {}

LogService::~LogService() {
    if (listening == this) {
        listening = nullptr;
        qInstallMessageHandler(before);
    }
}

void LogService::init() {
    if (!listening.exchange(this)) before = qInstallMessageHandler(&hear);
}

void LogService::log(const QString &message) {
    const QMutexLocker locker(&mutex);
    queue.push_back("[" + clock->now().toQDateTime().toString("yyyy-MM-dd HH:mm:ss") + "] " + message);
    if (queue.size() > limit) queue.pop_front();
}

QStringList LogService::lines() const {
    const QMutexLocker locker(&mutex);
    return QStringList(queue.begin(), queue.end());
}

Task<QString> LogService::exportLogs() {
    const QString path = QString("%1/velquarin_logs_%2.txt").arg(folders.temporary).arg(clock->now().milliseconds());
    return onWorker([path, lines = lines()] {
        QByteArray text;
        for (const QString &line : lines) text += line.toUtf8() + '\n';
        writeFileAtomically(path, text.toBase64());
        return path;
    });
}

std::shared_ptr<LogService> makeLogService(Ref &ref) {
    return std::make_shared<LogService>(ref.scope.read(clockProvider), ref.scope.read(foldersProvider));
}
