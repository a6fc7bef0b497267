#pragma once
// The gate of the application: shows the sign-in, the onboarding or the workspace, and tells why a session has ended.
#include "app/gate_screen.h"
#include "core/async/task.h"

#include <QWidget>

#include <functional>

class AuthWrapper : public QWidget {
public:
    using MakeScreen = std::function<QWidget *(Scope &scope)>;
    AuthWrapper(Scope &scope, MakeScreen makeHome, QWidget *parent = nullptr); // a new home for each sign-in

private:
    void change(GateScreen kind);
    void giveFocus();
    Task<> changeAfterInput();
    QWidget *make(GateScreen kind) const;
    void tellLogoutReason(const QString &reason);

    Scope &scope;
    const MakeScreen makeHome;
    QWidget *screen = nullptr;
    std::optional<GateScreen> shown;
};
