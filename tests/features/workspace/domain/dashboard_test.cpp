#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/venue.h"
#include "features/workspace/domain/dashboard.h"

#include <gtest/gtest.h>

namespace {

const QDate today(2026, 3, 14);

DateTime on(int day) { return DateTime(today.addDays(day)); }

Tour tourNamed(const QString &name, std::optional<int> end = 10, std::optional<int> created = 0) {
    Tour tour;
    tour.id = tour.name = name;
    if (end) tour.endDate = on(*end);
    if (created) tour.createdAt = on(*created);
    return tour;
}

DashboardSources sourcesOf(std::initializer_list<Tour> tours) {
    TourRefs refs;
    for (const Tour &tour : tours) refs << shared(tour);
    return {.user = AppUser(),
            .settings = AppSettings(),
            .mainAccountId = {},
            .tours = AsyncValue<TourRefs>::loaded(refs),
            .generation = {},
            .today = today,
            .monthAndYear = DateFormat("MMM yyyy")};
}

Shared<TourPlan> planOf(int created, std::initializer_list<std::pair<const char *, const char *>> days) {
    TourPlan plan{.rationale = {}, .itinerary = {}, .createdAt = on(created)};
    for (const auto &[activity, venue] : days)
        plan.itinerary << shared(ItineraryItem{.activity = activity, .venueName = venue});
    return shared(plan);
}

SavedDocument contract(const QString &name, int created, const char *issuedStatus = "not_issued",
                       bool isSigned = false) {
    SavedDocument document{.id = created, .documentName = name, .category = "Performance", .createdAt = on(created)};
    document.issuedStatus = issuedStatus;
    document.isSigned = isSigned;
    return document;
}

TEST(Dashboard, ShowsToursOnceTheyAreKnown) {
    DashboardSources sources = sourcesOf({});
    const auto viewWith = [&](AsyncValue<TourRefs> tours) {
        sources.tours = std::move(tours);
        return dashboardOf(sources).view;
    };
    const TourRefs one{shared(tourNamed("a"))};
    EXPECT_EQ(viewWith({}), DashboardView::Loading);
    EXPECT_EQ(viewWith(AsyncValue<TourRefs>::failed("no network")), DashboardView::Failed);
    EXPECT_EQ(viewWith({.data = TourRefs(), .error = {}, .loading = true}), DashboardView::NoTours);
    EXPECT_EQ(viewWith({.data = one, .error = "no network", .loading = false}), DashboardView::Tours);
}

TEST(Dashboard, GreetsByName) {
    DashboardSources sources = sourcesOf({});
    EXPECT_EQ(dashboardOf(sources).greeting, "Welcome to Velquarin");
    sources.user->displayName = "Mara";
    EXPECT_EQ(dashboardOf(sources).greeting, "Welcome back, Mara");
}

TEST(Dashboard, TheNewestToursThatAreNotOverHaveACard) {
    const Dashboard dashboard = dashboardOf(sourcesOf(
        {tourNamed("ageless", 5, {}), tourNamed("over", -1, 9), tourNamed("old", 5, 1), tourNamed("ends today", 0, 3),
         tourNamed("endless", {}, 2), tourNamed("a", 5, 0), tourNamed("b", 5, -1), tourNamed("c", 5, -2)}));
    QStringList names;
    for (const DashboardTour &tour : dashboard.upcoming) names << tour.name;
    EXPECT_EQ(names.join(", "), "ends today, endless, old, a, b, c");
    EXPECT_EQ(dashboard.figures.tours, 8);
    EXPECT_EQ(dashboard.figures.upcoming, 7);
}

TEST(Dashboard, FiguresAndCardsCountThePlanInUse) {
    Tour tour = tourNamed("upcoming"), over = tourNamed("over", -1);
    tour.tourPlans = {planOf(5, {{"Show Day", "Paradiso"}, {"Show Day", ""}, {"Travel Day", "Ferry"}}),
                      planOf(1, {{"Show Day", "Paradiso"}})};
    over.tourPlans = {planOf(1, {{"Show Day", "Melkweg"}, {"Day Off", ""}})};
    over.savedVenues = {shared(Venue()), shared(Venue())};
    const Dashboard dashboard = dashboardOf(sourcesOf({tour, over}));
    EXPECT_EQ(dashboard.figures.shows, 2);
    EXPECT_EQ(dashboard.figures.savedVenues, 2);
    EXPECT_EQ(dashboard.upcoming[0].shows, 1);
    EXPECT_EQ(dashboard.upcoming[0].venues, 1);
}

TEST(Dashboard, ACardTellsOfTheTourThatIsBeingGenerated) {
    DashboardSources sources = sourcesOf({tourNamed("a")});
    const auto statusWith = [&](BackgroundTourState generation) {
        generation.generatingTourId = "a";
        sources.generation = generation;
        const DashboardTour card = dashboardOf(sources).upcoming[0];
        return card.status.word + (card.isGenerated ? " >" : "");
    };
    const QList<ProcessingStep> steps{{"Routing"}};
    EXPECT_EQ(statusWith({.isGenerating = true}), "Generating >");
    EXPECT_EQ(statusWith({.steps = steps, .isFinished = true}), "Ready >");
    EXPECT_EQ(statusWith({.steps = steps, .isFinished = true, .hasError = true}), "Failed >");
    EXPECT_EQ(statusWith({.steps = steps, .isFinished = true, .isCancelled = true}), "Upcoming");
}

TEST(Dashboard, ListsTheLatestContracts) {
    Tour first = tourNamed("first"), second = tourNamed("second"), over = tourNamed("over", -1);
    first.documents = {shared(contract("a", 1)), shared(contract("", 5, "issued")), shared(contract("c", 2))};
    second.documents = {shared(contract("d", 4, "executed")), shared(contract("e", 3))};
    over.documents = {shared(contract("f", 9))};
    const DashboardPapers contracts = dashboardOf(sourcesOf({first, second, over})).contracts;
    QStringList lines;
    for (const DashboardPaper &paper : contracts.latest) lines << paper.title + " " + paper.status.word;
    EXPECT_EQ(lines.join(", "), "Performance Issued, d Signed, e Draft");
    EXPECT_EQ(contracts.count, 5);
    EXPECT_EQ(contracts.latest[0].tour, "Tour: first");
    EXPECT_EQ(contracts.latest[0].venue, "Venue: Not specified");
    EXPECT_EQ(contracts.latest[0].tab, 2);
}

TEST(Dashboard, WhatIsNotLoadedYetIsNotCounted) {
    Tour known = tourNamed("known"), head = tourNamed("head");
    known.documents = {shared(contract("a", 1))};
    known.savedVenues = {shared(Venue())};
    head.isSummary = true;
    const Dashboard dashboard = dashboardOf(sourcesOf({known, head}));
    EXPECT_EQ(dashboard.figures, (DashboardFigures{.tours = 2, .upcoming = 2}));
    EXPECT_EQ(dashboard.contracts.count, std::nullopt);
    EXPECT_EQ(dashboard.contracts.latest.size(), 1);
    EXPECT_EQ(dashboard.invoices.count, std::nullopt);
}

TEST(Dashboard, AnInvoiceHasItsMostAdvancedStatus) {
    const struct {
        bool paid, sent;
        const char *issuedStatus, *word;
    } cases[] = {{true, true, "issued", "Paid"},
                 {false, true, "issued", "Sent"},
                 {false, false, "issued", "Issued"},
                 {false, false, "not_issued", "Outstanding"}};
    for (const auto &[paid, sent, issuedStatus, word] : cases) {
        Tour tour = tourNamed("a");
        Invoice invoice;
        invoice.paid = paid;
        invoice.sent = sent;
        invoice.issuedStatus = issuedStatus;
        tour.invoices = {shared(invoice)};
        const DashboardPaper paper = dashboardOf(sourcesOf({tour})).invoices.latest[0];
        EXPECT_EQ(paper.status.word, word);
        EXPECT_EQ(paper.title, "Invoice");
    }
}

TEST(Dashboard, AGuestSeesOnlyPapersWhoseTabIsShown) {
    Tour tour = tourNamed("a");
    tour.documents = {shared(contract("secret", 1))};
    tour.invoices = {shared(Invoice())};
    DashboardSources sources = sourcesOf({tour});
    sources.user->assignedTours = {"a"};
    sources.settings->allowPlan = sources.settings->allowPromote = sources.settings->allowGuestContracts = false;
    sources.settings->allowGuestFinancials = true;
    const Dashboard dashboard = dashboardOf(sources);
    EXPECT_EQ(dashboard.contracts, DashboardPapers{.count = 0});
    EXPECT_EQ(dashboard.invoices.count, 1);
    EXPECT_EQ(dashboard.invoices.latest[0].tab, 0); // the only tab
}

} // namespace
