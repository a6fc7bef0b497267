#pragma once
// What the user has to know of other programs where no screen waits for it. His window tells it.
#include "core/state/scope.h"

#include <QObject>

class DesktopFailures : public QObject {
    Q_OBJECT
Q_SIGNALS:
    void told(const QString &text);
};

std::shared_ptr<DesktopFailures> makeDesktopFailures(Ref &ref);
inline constexpr Service<DesktopFailures> desktopFailuresProvider{&makeDesktopFailures};
