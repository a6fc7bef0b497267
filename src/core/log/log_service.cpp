#include "core/log/log_service.h"

namespace {

constexpr size_t limit = 1000;

QMutex listenerMutex; // any thread may print while the service goes
LogService *listener = nullptr;
QtMessageHandler terminal = nullptr;

void hear(QtMsgType type, const QMessageLogContext &context, const QString &message) {
    terminal(type, context, message);
    const QMutexLocker locker(&listenerMutex);
    if (listener) listener->log(message);
}

} // namespace

LogService::LogService(std::shared_ptr<Clock> clock, std::shared_ptr<OutgoingFiles> files)
    : clock(std::move(clock)), files(std::move(files)) {}

LogService::~LogService() {
    const QMutexLocker locker(&listenerMutex);
    if (listener != this) return;
    listener = nullptr;
    qInstallMessageHandler(terminal);
}

void LogService::init() {
    const QMutexLocker locker(&listenerMutex);
    if (listener) return;
    listener = this;
    terminal = qInstallMessageHandler(nullptr);
    qInstallMessageHandler(&hear);
}

void LogService::log(const QString &message) {
    const QMutexLocker locker(&mutex);
    queue.push_back("[" + clock->now().toIso().left(19).replace('T', ' ') + "] " + message);
    if (queue.size() > limit) queue.pop_front();
}

QStringList LogService::lines() const {
    const QMutexLocker locker(&mutex);
    return QStringList(queue.begin(), queue.end());
}

Task<QString> LogService::exportLogs() {
    QByteArray text;
    for (const QString &line : lines()) text += line.toUtf8() + '\n';
    return files->write(QString("velquarin_logs_%1.txt").arg(clock->instant().milliseconds()), text.toBase64());
}

std::shared_ptr<LogService> makeLogService(Ref &ref) {
    return std::make_shared<LogService>(ref.scope.read(clockProvider), ref.scope.read(outgoingFilesProvider));
}
