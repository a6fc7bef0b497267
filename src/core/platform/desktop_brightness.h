#pragma once
// Whether the desktop is set to dark. Follows it while the application runs.
#include "core/state/scope.h"

class QDBusVariant;

class DesktopBrightness : public Notifier<bool> {
    Q_OBJECT
public:
    explicit DesktopBrightness(Ref &ref);
    void started() override;

private Q_SLOTS:
    void changed(const QString &space, const QString &key, const QDBusVariant &value);
};

inline constexpr NotifierProvider<DesktopBrightness> desktopIsDarkProvider;
