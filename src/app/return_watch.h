#pragma once
// Writes lastReturnProvider when somebody uses the application again who hasn't touched it for a minute.
#include "core/async/clock.h"

class ReturnWatch : public QObject {
public:
    ReturnWatch(Scope &scope, QObject *parent);

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    Scope &scope;
    const std::shared_ptr<Clock> clock;
    Instant lastUse;
};
