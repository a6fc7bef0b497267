#pragma once
// Waits on this machine for the browser to come back from the page where the user is asked for his consent. Refused is
// what doesn't carry the state of this very question, and what comes from another user: he can read that state in the
// list of processes, and would agree with a mailbox of his own.
#include "core/async/clock.h"

#include <QTcpServer>

class QTcpSocket;

class ConsentListener : public QObject {
public:
    explicit ConsentListener(const QString &state);      // throws when this machine has no port for it
    QString address() const;                             // http://127.0.0.1:41873
    Task<QString> code() const { return answer.task(); } // empty when the user refuses, or it was ended before
    void end() { answer.give({}); }
    Task<> endAfter(std::shared_ptr<Clock> clock, std::chrono::minutes time);

private:
    void receive(QTcpSocket *socket);

    const QString state;
    QTcpServer server;
    const Answer<QString> answer;
};
