#pragma once
// All tours of the account: searched, narrowed and ordered. The one that is chosen is opened, and the page closes.
#include "core/async/task.h"
#include "features/navigation/providers/page_table.h"

class ToursListPage : public QWidget {
public:
    explicit ToursListPage(Scope &scope);

private:
    QWidget *makeSearch(QWidget *found);
    QWidget *makeFilters();
    QWidget *makeStatusRow();
    QWidget *makeSortControl();
    QWidget *makeNotice();
    Task<> open(Shared<Tour> tour);
    Task<> createTour();
    void leave();

    Scope &scope;
    bool isWide = true;
};

WindowPage toursListPage();
