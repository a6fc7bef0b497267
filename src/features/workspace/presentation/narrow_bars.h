#pragma once
// What stands above the dashboard and the settings in a narrow window. A wide one doesn't show them.
#include <functional>

class QWidget;
class Scope;

QWidget *makeDashboardBar(Scope &scope, std::function<void()> openSidebar);
QWidget *makeSettingsBar(Scope &scope);
QWidget *withBar(QWidget *bar, QWidget *page); // below it
