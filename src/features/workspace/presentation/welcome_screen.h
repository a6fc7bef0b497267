#pragma once
// What the workspace shows while no tour is open: the dashboard, or how to begin.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/workspace/domain/dashboard.h"

#include <QWidget>

class QVBoxLayout;
class TextLabel;

class WelcomeScreen : public QWidget {
public:
    explicit WelcomeScreen(Scope &scope, QWidget *parent = nullptr);

private:
    void showView(DashboardView now);
    void showSwitcher();
    QWidget *makeView();
    QWidget *makeBeginning();
    QWidget *makeFailure();
    Task<> createTour();

    Scope &scope;
    QWidget *const switcher; // between accounts
    TextLabel *const elsewhere;
    QVBoxLayout *const column;
    bool isWide = true;
    DashboardView view = DashboardView::Loading;
    QWidget *shown = nullptr;
};
