#pragma once
// An open tour: its app bar, the page of the selected tab and, in a narrow window, the tabs below it.
#include <QWidget>

#include <functional>

class Scope;

class OpenTour : public QWidget {
public:
    OpenTour(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent = nullptr);
};
