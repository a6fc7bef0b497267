#pragma once
// The frame of the workspace: the sidebar with the tours, beside it the open tour or the dashboard with the pages that
// lie over them, and the offline banner. What it shows is told by navigation_providers.h.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class CustomSidebar;
class Drawer;
class QHBoxLayout;
class PageStack;
class SidebarHandle;

class MainScaffold : public QWidget {
public:
    explicit MainScaffold(Scope &scope, QWidget *parent = nullptr);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    void setWide(bool wide);
    void fitSidebar();
    void toggleSidebar();
    void followPages();
    void showHome(const QString &tourId); // the dashboard when it is empty
    void followRequests();
    void tellNotices();
    void notificationClicked(const QString &payload);
    Task<> openReminders(QString tourId);
    void showClickedReminder();
    Task<> offerNotifications();

    Scope &scope;
    CustomSidebar *const sidebar;
    SidebarHandle *const handle;
    PageStack *const pages;
    Drawer *const drawer;
    QHBoxLayout *const row;
    bool isWide = true, isSidebarExtended = true;
    QString shownTourId;
    QString reminderTourId; // whose reminders are to be shown as soon as the tour is here
};
