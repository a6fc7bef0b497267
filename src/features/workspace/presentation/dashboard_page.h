#pragma once
// The dashboard of a user who has tours.
#include "features/workspace/presentation/dashboard_cards.h"

class DashboardBanner;
class DashboardSection;
class Scope;

class DashboardPage : public QWidget {
public:
    explicit DashboardPage(Scope &scope, QWidget *parent = nullptr);

private:
    void show(const Dashboard &dashboard);
    QWidget *makeLink(); // to the list of all tours
    void open(const DashboardTour &tour);

    Scope &scope;
    DashboardBanner *const banner;
    CardGrid<TourCard, DashboardTour> *const tours;
    CardGrid<PaperCard, DashboardPaper> *const contracts, *const invoices;
    QWidget *const all;
    DashboardSection *const upcomingTours, *const upcomingContracts, *const upcomingInvoices;
};
