// The venue list of a tour: its first picture, a key in the search field, a sorted column, a venue that research adds and
// a page further down, each with all that follows until the window is painted.
#include "core/theme/apply_theme.h"
#include "core/widgets/button.h"
#include "core/widgets/scroll_view.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/venue_list_section.h"
#include "features/venues/widgets/venue_table.h"
#include "measure.h"
#include "settled_window.h"
#include "support/fake_platform.h"

#include <QtWidgets>

namespace {

const QString tourId = "tour_1760000000000";

template<class Texts> QString oneOf(const Texts &texts, QRandomGenerator &random) {
    return texts[size_t(random.bounded(int(std::size(texts))))];
}

Shared<Venue> randomVenue(int number, QRandomGenerator &random) {
    constexpr std::array rooms{"Harbour", "Blue Room", "Night Owl", "Old Mill", "Café Ost", "Zeche", "Shoreline"};
    constexpr std::array towns{"Leeds, West Yorkshire, United Kingdom", "Austin, TX, USA", "Berlin, Germany",
                               "York, UK", "Bochum, DE"};
    constexpr std::array types{"Irish Pub", "Theatre", "Music Venue, Bar", "N/A", "Jazz Club"};
    constexpr std::array capacities{"350", "1,200", "N/A", "500-800", ""};
    constexpr std::array artists{"The Night Owls", "Low Tide", "Aurora", "City Search"};
    const bool hasPlace = random.bounded(4) > 0;
    return shared(Venue{.venueName = oneOf(rooms, random) + " " + QString::number(random.bounded(100'000)),
                        .location = oneOf(towns, random),
                        .venueId = QString::number(number),
                        .artists = {oneOf(artists, random), oneOf(artists, random)},
                        .mentionCount = int(random.bounded(40)),
                        .capacity = oneOf(capacities, random),
                        .latitude = hasPlace ? QString::number(40 + random.bounded(20.)) : QString(),
                        .longitude = hasPlace ? QString::number(random.bounded(20.)) : QString(),
                        .venueType = oneOf(types, random),
                        .relativeScore = random.bounded(100.)});
}

void measureList(int count) {
    qInfo("%d venues", count);
    Scope scope;
    const FakePlatform machine(scope);
    machine.connectivity->change({});
    AppUser user;
    user.id = "1";
    scope.provide(authStateProvider, AuthState::loaded(user));
    QRandomGenerator random(1);
    QList<Shared<Venue>> venues;
    for (int i = 0; i < count; ++i) venues << randomVenue(i, random);
    Tour tour{.id = tourId, .name = "Summer"};
    tour.savedVenues = Records<Venue>(venues.mid(0, count / 20));
    scope.provide(tourProvider(tourId), AsyncValue<Shared<Tour>>::loaded(shared(tour)));
    const auto know = [&] {
        scope.provide(venueSummaryProvider(tourId), AsyncValue<QList<Shared<Venue>>>::loaded(venues));
    };
    know();

    SettledWindow window;
    window.resize(1400, 1000);
    (new QVBoxLayout(&window))->setContentsMargins(0, 0, 0, 0);
    window.show();
    VenueListSection *section = nullptr;
    const auto open = [&](bool asTable) {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        auto *page = new QWidget;
        section = new VenueListSection(scope, tourId);
        (new QVBoxLayout(page))->addWidget(section);
        window.layout()->addWidget(new ScrollView(page));
        if (asTable) section->showListView();
    };
    measure("the closed section", 9, 100, [&](int) { open(false); });
    measure("first picture of the table", 9, 100, [&](int) { open(true); });

    auto &filters = scope.notifier(venueFiltersProvider(tourId));
    const QString typed = "harbour 1";
    const auto type = [&](int i) { filters.setMainListSearchTerm(typed.left(i % (typed.size() + 1))); };
    measure("a key in the search field", 60, 16, type);
    for (auto *button : section->findChildren<Button *>())
        if (button->toolTip() == "Show Filters") button->click();
    measure("the same with the filters", 60, 16, type);
    filters.resetMainListFilters();
    constexpr std::array columns{VenueColumn::Capacity, VenueColumn::Type, VenueColumn::Name, VenueColumn::Location};
    measure("a sorted column", 40, 30, [&](int i) { filters.sortMainListBy(columns[size_t(i % 4)]); });
    measure("another order", 15, 30, [&](int i) { filters.setMainListSortBy(VenueSortBy(i % 13)); });

    VenueTable *table = nullptr;
    for (QWidget *each : section->findChildren<QWidget *>())
        if (auto *found = dynamic_cast<VenueTable *>(each)) table = found;
    auto *bar = table->verticalScrollBar();
    measure("a step of the wheel", 100, 16, [bar](int) { bar->setValue(bar->value() + 60); });
    measure("a page further down", 40, 16, [bar](int) { bar->setValue(bar->value() + 540); });
    measure("a venue found by research", 20, 30, [&](int i) {
        venues << randomVenue(count + i, random);
        know();
    });
}

} // namespace

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    QApplication::setEffectEnabled(Qt::UI_General, false);
    applyTheme(AppTheme::dark());
    for (const int count : {200, 5'000, 20'000}) measureList(count);
}
