#include "features/venues/widgets/venue_finder_section.h"

#include "core/widgets/icon_label.h"
#include "core/widgets/scroll_view.h"
#include "core/widgets/settled_layouts.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/venues/domain/research_artists.h"
#include "features/venues/providers/venue_research.h"
#include "features/venues/providers/venue_summary_notifier.h"
#include "features/venues/widgets/artist_finder.h"
#include "features/venues/widgets/city_finder.h"
#include "features/work/widgets/work_strip.h"

#include <QApplication>
#include <QBoxLayout>
#include <QScrollBar>

namespace {

constexpr int titleHeight = 110; // of the section, with some air

QColor bannerTint() { return withOpacity(AppTheme::current().primary, 0.05); }
QColor bannerEdge() { return withOpacity(AppTheme::current().primary, 0.20); }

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
        const auto show = [this, &scope, tourId](const auto &) {
            if (const auto tour = scope.read(tourProvider(tourId)).value())
                this->show(analyzedSubjects(*tour, scope.read(venueSummaryProvider(tourId)).value()));
        };
        scope.watch(tourProvider(tourId), this, show);
        scope.watch(venueSummaryProvider(tourId), this, show);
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
    void show(const AnalyzedSubjects &now) {
        artists.show(now.artists);
        cities.show(now.cities);
        const bool isEmpty = now == AnalyzedSubjects();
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

// The research, or while it runs its progress. Both differ in height by a page: what the user works with stays in place.
class VenueFinder : public QWidget {
public:
    VenueFinder(Scope &scope, const QString &tourId) {
        const auto work = researchWorkProvider(tourId);
        scope.watch(work, this,
                    [this](const WorkProgress &now) { // before the strip does, which changes the height, too
                        if (tabs && now.isRunning == tabs->isVisibleTo(this)) showProgress(now.isRunning);
                    });
        progress = new WorkStrip(scope, work, {.stop = "Stop search", .fillsPlace = true});
        tabs = makeTabs(scope, tourId);
        auto *column = new QVBoxLayout(this);
        column->addWidget(progress);
        column->addWidget(tabs);
        if (scope.read(work).isRunning) tabs->hide();
    }

private:
    void showProgress(bool on) {
        const QScrollArea *page = scrollAreaAround(this);
        const bool isBegun = on && tabs->isAncestorOf(QApplication::focusWidget()); // here, by the user
        const bool showsMore = page && mapTo(page->viewport(), rect().bottomLeft()).y() < page->viewport()->height();
        const int before = height();
        progress->setVisible(on);
        if (isBegun) progress->takeFocus();
        tabs->setVisible(!on);
        if (!page || !isVisible()) return;
        settleLayouts();
        QScrollBar *bar = page->verticalScrollBar();
        if (isBegun)
            bar->setValue(std::min(bar->value(), mapTo(page->widget(), QPoint()).y() - titleHeight));
        else if (showsMore)
            bar->setValue(bar->value() + height() - before);
    }

    WorkStrip *progress = nullptr;
    QWidget *tabs = nullptr;
};

} // namespace

VenueFinderSection::VenueFinderSection(Scope &scope, const QString &tourId, QWidget *parent)
    : ExpandableSection(
          {.title = "Find Venues",
           .subtitle = "Find venues by city or similar artist.",
           .child = new VenueFinder(scope, tourId),
           .initiallyExpanded = scope.read(tourProvider(tourId)).hasValue() && !scope.read(knowsVenuesProvider(tourId)),
           .storageKey = "venue-search-" + tourId},
          parent) {
    // The venues are being read from the disk, or the web service is asked for them.
    scope.watch(venueSummaryProvider(tourId), this, [this, isDecided = false](const auto &venues) mutable {
        if (isDecided || !venues.hasValue()) return;
        isDecided = true;
        if (!venues.data->isEmpty() && !isAncestorOf(QApplication::focusWidget())) beginExpanded(false);
    });
}
