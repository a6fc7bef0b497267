#pragma once
// "Search results": every venue that a tour knows, on a map or in a table, with what narrows, completes and exports them.
//     auto *results = new VenueListSection(scope, tourId);
//     results->showListView(); // opens it there
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/venues/domain/venue_list.h"

#include <QWidget>

class Button;
class ExpandableSection;
class TextField;
class TextLabel;
class VenueListWarning;
class VenueLookupButtons;
class VenueTable;
class VenuesMap;
class ViewSwitch;

class VenueListSection : public QWidget {
public:
    VenueListSection(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
    void showListView();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;

private:
    QWidget *makeContent();
    QWidget *makeResults();
    QWidget *makeHeader();
    QWidget *makeTools();
    QWidget *makeMap();
    Button *makeClearButton(const QString &text, bool isMain);

    void followTour();
    void followFilters(VenueFilters now);
    void holdRowsInSight();
    Task<> tidyLater(); // rows that were held go where they belong once the user has left them
    void showResults();
    void arrange();
    void chooseView(bool map);
    void editDetails(const Shared<Venue> &venue);
    Task<> exportShown();

    Scope &scope;
    const QString tourId;
    std::optional<QList<Shared<Venue>>> known; // when they are read
    QList<Shared<Venue>> saved;
    VenueList list;
    ListedVenues listed;
    VenueFilters filters;
    bool showsMap = true, showsFilters = false, isReadOnly = false;
    bool isOutOfPlace = false; // some row that was held
    int scrollings = 0;

    ExpandableSection *frame;
    QWidget *loading, *results;
    VenueListWarning *problem, *filterWarning;
    TextLabel *title, *count;
    ViewSwitch *views;
    Button *filterButton, *exportButton;
    QWidget *tools, *panel, *mapBox, *veil, *noMatch, *noVenues;
    TextField *search;
    VenueLookupButtons *lookups;
    VenuesMap *map;
    VenueTable *table;
};
