#pragma once
// The pages of the application. A screen opens pages of features that it knows nothing of:
//
//     scope.write(guestListDataProvider, ShowDayData{item, tour});                // over the open tour
//     (void)openPage(this, AppPage::ViewTour, {.scope = scope, .tourId = tourId}); // over the whole window; see open_page.h
//
// src/app/pages.cpp lists each page once, and hands the table down.
#include "core/state/scope.h"
#include "features/tours/domain/show_day_data.h"
#include "features/tours/domain/tour_rights.h"
#include "features/tours/domain/tour_search.h"

class QWidget;
struct Venue;

using MakeTourPage = std::function<QWidget *(Scope &scope, const QString &tourId)>;

struct PageOverTour { // it is there while its provider holds something
    std::function<bool(Scope &scope)> isOpen;
    std::function<void(Scope &scope)> close;
    std::function<void(Scope &scope, QObject *context, std::function<void(QWidget *page)> show)> follow; // none: closed
    bool showsTour = false; // it is for those who see the itinerary of the open tour
};

// make(scope, value) gives the page for what the provider holds; it is made anew for each other value.
template<class T, class F> PageOverTour pageOverTour(const StateProvider<T> &provider, F make) {
    return {.isOpen = [&provider](Scope &scope) { return bool(scope.read(provider)); },
            .close = [&provider](Scope &scope) { scope.write(provider, T()); },
            .follow =
                [&provider, make](Scope &scope, QObject *context, const std::function<void(QWidget *)> &show) {
                    scope.watch(provider, context,
                                [&scope, make, show](const T &value) { show(value ? make(scope, value) : nullptr); });
                }};
}

enum class AppPage { ToursList, ViewTour, VenueMessages, ShowPreparation }; // over the whole window

struct WindowPageRequest { // each of them takes what it needs of this
    Scope &scope;
    QString tourId = {};
    TourStatusFilter status = TourStatusFilter::All;
    Shared<Venue> venue = nullptr;
    std::optional<ShowDayData> show = {};
};

struct WindowPage {
    QString title;
    std::function<QWidget *(const WindowPageRequest &request)> make;
    std::function<QWidget *(const WindowPageRequest &request)> makeBar = {}; // in place of the title
};

struct PageTable {
    QMap<TourTab, MakeTourPage> tabs;
    QList<PageOverTour> overTour; // from the lowest to the topmost
    QMap<AppPage, WindowPage> overWindow;
};

inline constexpr StateProvider<Shared<PageTable>> pageTableProvider{[] { return shared(PageTable()); }};
