// A shortlist of 2,000 venues: its first picture, scrolling through it, and a search in it.
#include "generated_tour.h"
#include "tour_window.h"

#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/widgets/shortlist_section.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    Tour tour = generatedTour(0);
    for (int i = 0; i < 2000; ++i) tour.savedVenues << shared(generatedVenue(i));
    TourWindow window(tour);

    window.measure("first picture", 9, 100, [&](int) {
        window.open([&] {
            auto *section = new ShortlistSection(window.scope, tour.id, [] {});
            section->beginExpanded(true);
            return section;
        });
    });
    window.measure("scrolling by a page", 100, 16, [&](int) { window.scrollByPage(); });
    window.measure("the same after 100 pages", 100, 16, [&](int) { window.scrollByPage(); });
    auto &filters = window.scope.notifier(venueFiltersProvider(tour.id));
    window.measure("a key in its search", 30, 16,
                   [&filters](int i) { filters.setSavedListSearchTerm(QString::number(i % 10)); });
}
