#pragma once
// What the workspace shows while no tour is open: figures of all tours, the next tours, and their latest papers as far
// as the user may see them.
#include "core/state/async_value.h"
#include "core/utils/date_format.h"
#include "features/tours/domain/background_tour_state.h"
#include "features/tours/domain/tour_listing.h"
#include "features/tours/domain/tour_rights.h"

enum class DashboardView { Loading, Failed, NoTours, Tours };

struct DashboardStatus {
    QString word;
    quint32 argb = 0;
    bool operator==(const DashboardStatus &) const = default;
};

struct DashboardTour {
    QString id, name, artist, dates;
    DashboardStatus status;
    bool isGenerated = false;  // its card leads to the generation
    int shows = 0, venues = 0; // days of the plan that was made last
    bool operator==(const DashboardTour &) const = default;
};

struct DashboardPaper { // a contract or an invoice
    QString id;         // on the dashboard
    QString tourId;
    int tab = 0; // on which it is found
    QString title, tour, venue;
    DashboardStatus status;
    bool operator==(const DashboardPaper &) const = default;
};

struct DashboardPapers {
    std::optional<int> count; // none while some tours are known by their head alone
    QList<DashboardPaper> latest;
    bool operator==(const DashboardPapers &) const = default;
};

struct DashboardFigures {
    std::optional<int> tours, upcoming, shows, savedVenues; // none: not known yet
    bool operator==(const DashboardFigures &) const = default;
};

struct Dashboard {
    DashboardView view = DashboardView::Loading;
    QString greeting;
    DashboardFigures figures;
    QList<DashboardTour> upcoming; // the first of them
    DashboardPapers contracts, invoices;
    bool operator==(const Dashboard &) const = default;
};

struct DashboardSources {
    std::optional<AppUser> user;
    std::optional<AppSettings> settings;
    std::optional<QString> mainAccountId; // in whose workspace a guest works
    AsyncValue<TourRefs> tours;
    BackgroundTourState generation;
    QDate today;
    DateFormat monthAndYear;
};
Dashboard dashboardOf(const DashboardSources &sources);
