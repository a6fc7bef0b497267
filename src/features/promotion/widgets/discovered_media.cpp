#include "features/promotion/widgets/discovered_media.h"

#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/promotion/providers/local_media.h"
#include "features/promotion/widgets/outlet_list.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"

namespace {

QColor chosenTint() { return withOpacity(AppTheme::current().primary, 0.18); }

ButtonLook roundLook(bool isInCampaign) {
    ButtonLook look{.kind = ButtonKind::outlined,
                    .icon = AppIcon::add,
                    .padding = QSize(0, 0),
                    .radius = 100,
                    .iconSize = 18,
                    .minimumHeight = ButtonHeight::row};
    if (!isInCampaign) return look;
    look.icon = AppIcon::check;
    look.background = chosenTint;
    look.foreground = look.border = &AppTheme::selectedTab;
    return look;
}

class FoundOutlet : public QWidget {
public:
    FoundOutlet(Scope &scope, const QString &tourId, Shared<MediaOutlet> found)
        : scope(scope), tourId(tourId), outlet(std::move(found)), choose(new Button({})) {
        const QString coverage = "Covers " + outlet->location;
        const QString about = outlet->description.isEmpty() ? coverage : inLine(outlet->description) + " • " + coverage;
        auto *texts = new QVBoxLayout;
        texts->setSpacing(2);
        texts->addWidget(new TextLabel(outlet->name, {.weight = 600, .maxLines = 1}));
        texts->addWidget(
            new TextLabel(about, {.role = TextRole::bodySmall, .color = AppColors::subtleText, .maxLines = 2}));
        auto *row = rowIn(this, Space::m);
        row->setContentsMargins(36, Space::xs, Space::s, Space::xs); // below the name of its type
        row->addLayout(texts, 1);
        choose->setFixedSize(scaled(ButtonHeight::row), scaled(ButtonHeight::row));
        row->addWidget(guarded(scope, tourId, choose), 0, Qt::AlignVCenter);
        connect(choose, &Button::clicked, this, [this] { (void)choose->busyWhile(toggle()); });
        scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
            if (tour.hasValue()) show(**tour.data);
        });
    }

private:
    void show(const Tour &tour) {
        const auto stored = outletIn(tour, keyOf(*outlet));
        isInCampaign = stored && stored->savedToCampaign;
        choose->setLook(roundLook(isInCampaign));
        nameControl(choose, isInCampaign ? "Remove from campaign" : "Add to campaign");
    }
    Task<> toggle() {
        co_await tellProblem(
            window(),
            scope.notifier(tourProvider(tourId)).change([outlet = outlet, wanted = !isInCampaign](Tour latest) {
                return withOutletInCampaign(std::move(latest), *outlet, wanted);
            }));
    }

    Scope &scope;
    const QString tourId;
    const Shared<MediaOutlet> outlet;
    Button *const choose;
    bool isInCampaign = false;
};

} // namespace

DiscoveredMedia::DiscoveredMedia(Scope &scope, const QString &tour)
    : Card({.radius = Radius::large}),
      scope(scope),
      tourId(tour),
      count(new Pill),
      list(new OutletList(
          {.makeRow = [&scope, tour](const auto &outlet) { return new FoundOutlet(scope, tour, outlet); },
           .usualHeight = 48,
           .closesTypes = true,
           .spacing = Space::xs})) {
    auto *heading = new QHBoxLayout;
    heading->addWidget(new TextLabel("Discovered Media Results", {.role = TextRole::titleMedium, .weight = 700}), 1);
    heading->addWidget(count);
    auto *column = columnIn(this, Space::s);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addLayout(heading);
    column->addWidget(list);
    hide();
    scope.watch(tourProvider(tourId), this, [this](const auto &shown) { showTour(shown.value()); });
    scope.watch(localMediaProvider(tourId), this, [this](const auto &) { showOutlets(); });
}

void DiscoveredMedia::showPlaces(bool around) {
    areVenues = around;
    showOutlets();
}

void DiscoveredMedia::showTour(const Shared<Tour> &now) {
    if (!now || (tour && tour->savedMedia == now->savedMedia && tour->savedVenues == now->savedVenues)) return;
    tour = now;
    showOutlets();
}

void DiscoveredMedia::showOutlets() {
    if (!tour) return;
    const auto groups = discoveredGroups(*tour, scope.read(localMediaProvider(tourId)), areVenues);
    qsizetype found = 0;
    for (const OutletGroup &group : groups) found += group.count();
    count->setText(QString("%1 found").arg(found));
    list->setGroups(groups);
    if (parentWidget()) setVisible(found > 0);
}
