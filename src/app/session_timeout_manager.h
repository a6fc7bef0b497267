#pragma once
// Signs the user out after 30 days without a move of the pointer, and when the window comes back to the front after the
// session has grown 30 days old.
#include "core/async/clock.h"

class QWidget;

class SessionTimeoutManager : public QObject {
public:
    SessionTimeoutManager(Scope &scope, QWidget *window);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    Task<> lookRegularly();
    Task<> endSession();

    Scope &scope;
    QWidget *const window;
    const std::shared_ptr<Clock> clock;
    Instant lastMove;
};
