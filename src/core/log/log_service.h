#pragma once
// Keeps the latest lines of the log in memory, whoever wrote them, and writes them to a file on request.
#include "core/async/clock.h"
#include "core/platform/outgoing_files.h"

#include <QMutex>

#include <deque>

class LogService {
public:
    LogService(std::shared_ptr<Clock> clock, std::shared_ptr<OutgoingFiles> files);
    ~LogService();
    void init();                      // from here on it hears debugPrint and Qt's own messages
    void log(const QString &message); // may be called from any thread
    QStringList lines() const;        // oldest first, at most the latest 1000
    Task<QString> exportLogs();       // the path of the written file: the lines as Base64 text

private:
    const std::shared_ptr<Clock> clock;
    const std::shared_ptr<OutgoingFiles> files;
    mutable QMutex mutex;
    std::deque<QString> queue;
};

std::shared_ptr<LogService> makeLogService(Ref &ref);
inline constexpr Service<LogService> logServiceProvider{&makeLogService};
