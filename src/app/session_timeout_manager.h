#pragma once
// Signs the user out after 30 days without a move of the pointer, and when the window or the network comes back after
// the session has grown 30 days old. Both wait until he can sign in again.
#include "core/async/clock.h"

class QWidget;

class SessionTimeoutManager : public QObject {
public:
    SessionTimeoutManager(Scope &scope, QWidget *window);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    bool isAbandoned() const;
    Task<> lookRegularly();
    Task<> endSession();

    Scope &scope;
    QWidget *const window;
    const std::shared_ptr<Clock> clock;
    Instant lastMove;
};
