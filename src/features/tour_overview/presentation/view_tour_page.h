#pragma once
// One tour as a whole: its route on a map and its days. Nothing of the tour is changed here.
#include "core/async/task.h"
#include "features/navigation/providers/page_table.h"

class Button;
class DayList;
class Pill;

class ViewTourPage : public QWidget {
public:
    ViewTourPage(Scope &scope, const QString &tourId);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeMap();
    QWidget *makeExport();
    QWidget *makeItinerary();
    QWidget *makeNotice();
    void fitPanels();
    void show();
    void openDay(int position);
    Task<> exportRoute(Button *button);

    Scope &scope;
    const QString tourId;
    QWidget *map = nullptr, *itinerary = nullptr;
    DayList *days = nullptr;
    Pill *count = nullptr;
};

WindowPage viewTourPage();
