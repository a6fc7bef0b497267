#include "features/workspace/domain/dashboard.h"

#include "core/values/stable_sort.h"
#include "features/papers/domain/paper_status.h"
#include "features/tours/domain/itinerary_days.h"
#include "features/workspace/domain/tour_heading.h"

namespace {

constexpr qsizetype mostTours = 6, mostPapers = 3;

const DashboardStatus upcomingStatus{"Upcoming", 0xFF34D399}, generating{"Generating", 0xFF34D399},
    ready{"Ready", 0xFF34D399}, failed{"Failed", 0xFFF44336};

// Newest first, those of unknown age last.
TourRefs byCreation(TourRefs tours) {
    stableSort(tours, [](const Shared<Tour> &a, const Shared<Tour> &b) {
        return a->createdAt && (!b->createdAt || a->createdAt->isAfter(*b->createdAt));
    });
    return tours;
}

int daysOf(const TourPlan *plan, bool (*counts)(const ItineraryItem &)) {
    if (!plan) return 0;
    return int(std::ranges::count_if(plan->itinerary, [counts](const auto &day) { return counts(*day); }));
}
bool hasVenue(const ItineraryItem &day) { return !day.venueName.isEmpty(); }

DashboardFigures figuresOf(const TourRefs &tours, const TourRefs &upcoming) {
    DashboardFigures figures{.tours = int(tours.size()), .upcoming = int(upcoming.size())};
    if (std::ranges::any_of(tours, [](const auto &tour) { return tour->isSummary; })) return figures;
    int shows = 0, venues = 0;
    for (const auto &tour : tours) {
        shows += daysOf(currentPlan(tour->tourPlans).get(), &isShow);
        venues += int(tour->savedVenues.size());
    }
    figures.shows = shows;
    figures.savedVenues = venues;
    return figures;
}

DashboardStatus statusOf(Generation generation) {
    switch (generation) {
    case Generation::Running:
        return generating;
    case Generation::Ready:
        return ready;
    case Generation::Failed:
        return failed;
    case Generation::None:
        break;
    }
    return upcomingStatus;
}

DashboardTour cardOf(const Tour &tour, const DashboardSources &sources) {
    const Generation generation = generationOf(tour, sources.generation);
    const Shared<TourPlan> plan = currentPlan(tour.tourPlans);
    return {.id = tour.id,
            .name = tour.name,
            .artist = tour.artist,
            .dates = formatTourDateRange(tour.startDate, tour.endDate, sources.monthAndYear),
            .status = statusOf(generation),
            .isGenerated = generation != Generation::None,
            .shows = daysOf(plan.get(), &isShow),
            .venues = daysOf(plan.get(), &hasVenue)};
}

DashboardStatus toldStatusOf(const SavedDocument &document) {
    if (countsAsSigned(document)) return {"Signed", 0xFF34D399};
    if (statusOf(document) == PaperStatus::Issued) return {"Issued", 0xFF40C4FF};
    return {"Draft", 0xFFFFAB40};
}

DashboardStatus toldStatusOf(const Invoice &invoice) {
    if (countsAsPaid(invoice)) return {"Paid", 0xFF34D399};
    if (invoice.sent) return {"Sent", 0xFF40C4FF};
    if (statusOf(invoice) == PaperStatus::Issued) return {"Issued", 0xFFFFAB40};
    return {"Outstanding", 0xFFFF5252};
}

QString orElse(const QString &text, const QString &otherwise) { return text.isEmpty() ? otherwise : text; }

DashboardPaper paperOf(const SavedDocument &document) {
    return {.id = QString::number(document.id),
            .title = orElse(document.documentName, document.category),
            .venue = document.clientName.value_or(QString()),
            .status = toldStatusOf(document)};
}

DashboardPaper paperOf(const Invoice &invoice) {
    return {.id = invoice.invoiceNumber,
            .title = orElse(invoice.invoiceNumber, "Invoice"),
            .venue = invoice.toName,
            .status = toldStatusOf(invoice)};
}

// All papers of one kind, from the tours that show the tab for them.
template<class T>
DashboardPapers papersOf(const TourRefs &tours, const DashboardSources &sources, TourTab tab, Records<T> Tour::*papers,
                         DateTime T::*date) {
    struct Found {
        const Tour *tour;
        const T *paper;
        int tab;
    };
    QList<Found> found;
    DashboardPapers result;
    bool isComplete = true;
    for (const auto &tour : tours) {
        if (((*tour).*papers).isEmpty() && !tour->isSummary) continue;
        const ShownTabs tabs = visibleTabs(sources.user, tour->id, sources.mainAccountId, sources.settings);
        if (!tabs.contains(tab)) continue;
        if (tour->isSummary) isComplete = false;
        for (const auto &paper : (*tour).*papers) found.append({tour.get(), paper.get(), indexOfTab(tabs, tab)});
    }
    stableSort(found, [date](const Found &a, const Found &b) { return (a.paper->*date).isAfter(b.paper->*date); });

    if (isComplete) result.count = int(found.size());
    for (const Found &each : found) {
        if (result.latest.size() == mostPapers) break;
        DashboardPaper paper = paperOf(*each.paper);
        paper.id = each.tour->id + '/' + paper.id;
        paper.tourId = each.tour->id;
        paper.tab = each.tab;
        paper.tour = "Tour: " + each.tour->name;
        paper.venue = "Venue: " + orElse(paper.venue, "Not specified");
        result.latest << paper;
    }
    return result;
}

DashboardView viewOf(const AsyncValue<TourRefs> &tours) {
    if (tours.data) return tours.data->isEmpty() ? DashboardView::NoTours : DashboardView::Tours;
    return tours.hasError() ? DashboardView::Failed : DashboardView::Loading;
}

QString greetingFor(const std::optional<AppUser> &user) {
    return user && !user->displayName.isEmpty() ? "Welcome back, " + user->displayName : "Welcome to Velquarin";
}

} // namespace

Dashboard dashboardOf(const DashboardSources &sources) {
    Dashboard dashboard{.view = viewOf(sources.tours), .greeting = greetingFor(sources.user)};
    if (dashboard.view != DashboardView::Tours) return dashboard;
    const TourRefs tours = byCreation(*sources.tours.data);
    TourRefs upcoming = tours;
    upcoming.removeIf([&](const Shared<Tour> &tour) { return isCompleted(*tour, sources.today); });

    dashboard.figures = figuresOf(tours, upcoming);
    for (const auto &tour : upcoming.first(std::min(upcoming.size(), mostTours)))
        dashboard.upcoming << cardOf(*tour, sources);
    dashboard.contracts = papersOf(upcoming, sources, TourTab::Contracts, &Tour::documents, &SavedDocument::createdAt);
    dashboard.invoices = papersOf(upcoming, sources, TourTab::Invoices, &Tour::invoices, &Invoice::timestamp);
    return dashboard;
}
