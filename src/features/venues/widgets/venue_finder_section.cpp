#include "features/venues/widgets/venue_finder_section.h"

#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/tours/domain/venue_rows.h"
#include "features/tours/presentation/work_strip.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/providers/research_choices_notifier.h"
#include "features/venues/providers/venue_research.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/artist_finder.h"
#include "features/venues/widgets/city_finder.h"

#include <QApplication>
#include <QBoxLayout>

namespace {

QColor bannerTint() { return withOpacity(AppTheme::current().primary, 0.05); }
QColor bannerEdge() { return withOpacity(AppTheme::current().primary, 0.20); }

// What the tour's research is about.
class ResearchBanner : public Card {
public:
    ResearchBanner(Scope &scope, const QString &tourId)
        : Card({.background = bannerTint, .border = bannerEdge, .radius = Radius::control}) {
        auto *row = new QHBoxLayout(this);
        row->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
        row->setSpacing(Space::m);
        row->addWidget(new IconLabel(AppIcon::generate, {.color = &AppTheme::primary, .size = 20}), 0, Qt::AlignTop);
        auto *texts = new QVBoxLayout;
        texts->setSpacing(Space::xs);
        texts->addWidget(new TextLabel("Analyzed During Tour Generation", {.weight = 700}));
        artists = addLine(texts, "Artists: ");
        cities = addLine(texts, "Cities: ");
        row->addLayout(texts, 1);
        scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
            if (tour.hasValue()) show(**tour.data);
        });
    }

private:
    struct Line {
        QWidget *row;
        TextLabel *text;
        void show(const QStringList &names) const {
            text->setText(names.join(", "));
            row->setVisible(!names.isEmpty());
        }
    };
    static Line addLine(QBoxLayout *texts, const QString &prefix) {
        auto *line = new QWidget;
        auto *row = new QHBoxLayout(line);
        row->setSpacing(Space::xs);
        auto *text = new TextLabel({}, {.role = TextRole::bodySmall});
        row->addWidget(new TextLabel(prefix.trimmed(), {.role = TextRole::bodySmall, .weight = 700}), 0, Qt::AlignTop);
        row->addWidget(text, 1, Qt::AlignTop);
        texts->addWidget(line);
        return {line, text};
    }
    void show(const Tour &tour) {
        QStringList artistNames, cityNames;
        for (const QString &slug : tour.primaryArtistSlugs) artistNames << artistNameOfSlug(slug);
        for (const QString &city : ResearchChoices::of(tour.notes).cities) cityNames << cityOf(city);
        artists.show(artistNames);
        cities.show(cityNames);
        const bool isEmpty = artistNames.isEmpty() && cityNames.isEmpty();
        if (parentWidget() || isEmpty) setVisible(!isEmpty); // else it would be a window
    }
    Line artists, cities;
};

QWidget *makeTabs(Scope &scope, const QString &tourId) {
    auto *tabs = new QWidget;
    auto *banner = new ResearchBanner(scope, tourId);
    auto *choice = new WorkspaceNavigation({{"By City", AppIcon::city}, {"By Artist", AppIcon::artist}});
    auto *byCity = new CityFinder(scope, tourId);
    auto *column = new QVBoxLayout(tabs);
    column->setSpacing(Space::l);
    column->addWidget(banner);
    column->addWidget(choice);
    column->addWidget(byCity);
    QObject::connect(choice, &WorkspaceNavigation::selected, tabs,
                     [=, &scope, byArtist = static_cast<QWidget *>(nullptr)](int tab) mutable {
                         if (!byArtist) column->addWidget(byArtist = new ArtistFinder(scope, tourId));
                         byCity->setVisible(tab == 0);
                         byArtist->setVisible(tab == 1);
                     });
    return tabs;
}

QWidget *makeFinder(Scope &scope, const QString &tourId) {
    auto *finder = new QWidget;
    auto *progress = new WorkStrip(scope, researchWorkProvider(tourId), {.stop = "Stop search", .fillsPlace = true});
    auto *tabs = makeTabs(scope, tourId);
    auto *column = new QVBoxLayout(finder);
    column->addWidget(progress);
    column->addWidget(tabs);
    scope.watch(researchWorkProvider(tourId), tabs, [progress, tabs](const WorkProgress &work) {
        if (work.isRunning && tabs->isAncestorOf(QApplication::focusWidget())) progress->setFocus();
        tabs->setVisible(!work.isRunning);
    });
    return finder;
}

bool knowsNoVenue(Scope &scope, const QString &tourId) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return tour && tour->savedVenues.isEmpty() && scope.read(venueSummaryProvider(tourId)).value().isEmpty();
}

} // namespace

VenueFinderSection::VenueFinderSection(Scope &scope, const QString &tourId, ExpandableSectionController *controller,
                                       QWidget *parent)
    : ExpandableSection({.title = "Find Venues",
                         .subtitle = "Find venues by city or similar artist.",
                         .child = makeFinder(scope, tourId),
                         .initiallyExpanded = knowsNoVenue(scope, tourId),
                         .storageKey = "venue-search-" + tourId,
                         .controller = controller},
                        parent) {
    // The venues are being read from the disk, or the web service is asked for them.
    scope.watch(venueSummaryProvider(tourId), this, [this, isDecided = false](const auto &venues) mutable {
        if (isDecided || !venues.hasValue()) return;
        isDecided = true;
        if (!venues.data->isEmpty() && !isAncestorOf(QApplication::focusWidget())) beginExpanded(false);
    });
}
