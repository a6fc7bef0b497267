#pragma once
// Every preference in one place: a few categories, each with its subjects one below the other.
#include "core/state/scope.h"

#include <QWidget>

class QStackedWidget;
class TextLabel;
class WorkspaceNavigation;
template<class T> class CustomDropdown;

class SettingsScreen : public QWidget {
public:
    explicit SettingsScreen(Scope &scope, QWidget *parent = nullptr);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeHeader();
    QWidget *makeGuestStrip();
    void showAccount();
    void showCategory(int category);

    Scope &scope;
    WorkspaceNavigation *tabs;
    CustomDropdown<int> *list; // in their place where there is no room for them
    QStackedWidget *pages;
    QWidget *guestStrip;
    TextLabel *guestNotice;
};
