#pragma once
// The Promote tab of a tour: its press releases, the media outlets that get them, and the e-mail that takes them there.
#include "core/state/scope.h"

#include <QWidget>

class Button;
class EmptyState;
class ReleasesView;
class WorkspaceMetrics;
class WorkspaceNavigation;

class PromoteTabPage : public QWidget {
public:
    PromoteTabPage(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    enum View { Releases, Outreach, Template };
    QWidget *makeToolbar();
    QWidget *makeView(int view);
    void showView(int view);
    void showTour();
    void arrange();

    Scope &scope;
    const QString tourId;
    int view = Releases;
    bool hasTour = false, isCreatorOpen = false;
    int releaseCount = 0, outletCount = 0, withoutEmail = 0;

    QWidget *const waiting;
    EmptyState *const absence; // of the tour
    WorkspaceMetrics *const metrics;
    WorkspaceNavigation *navigation;
    Button *newRelease, *lookUp;
    QWidget *content, *toolbar;
    std::array<QWidget *, 3> views{}; // none until it is seen
    ReleasesView *releases = nullptr;
};
