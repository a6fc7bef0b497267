#pragma once
// Everything that a show needs, a tab for each sheet:
//     scope.write(showPreparationDataProvider, ShowDayData{day, tour});
#include "core/state/scope.h"
#include "features/tours/domain/show_day_data.h"

#include <QWidget>

class ScrollRow;
class WorkspaceNavigation;

class ShowPreparationTabsPage : public QWidget {
public:
    ShowPreparationTabsPage(Scope &scope, ShowDayData show, std::function<void()> onBack = {});
    void showSheet(int place);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void revealTab();

    Scope &scope;
    const ShowDayData show;
    const std::function<void()> onBack;
    WorkspaceNavigation *const navigation;
    ScrollRow *const top;
    QList<QWidget *> sheets; // built when they are first seen
};
