#include "features/venues/widgets/venue_lookup_buttons.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/tile_layout.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/providers/venue_lookups_notifier.h"

namespace {

constexpr QSize buttonPadding{24, 12};

struct Lookup {
    QString name, stop;
    bool (*lacks)(const Venue &);
    const NotifierFamily<LongWork> &work;
    Task<> (VenueLookupsNotifier::*fetch)(QList<Shared<Venue>>);
    ButtonLook look;
};

const std::array<Lookup, 2> &lookups() {
    static const std::array<Lookup, 2> all{
        Lookup{"Get Capacities (%1)",
               "Cancel Fetching",
               &lacksCapacity,
               capacityWorkProvider,
               &VenueLookupsNotifier::fetchAllCapacities,
               {.kind = ButtonKind::filled, .icon = AppIcon::group, .padding = buttonPadding}},
        Lookup{"Get Map Locations (%1)",
               "Cancel",
               &lacksPlace,
               locationWorkProvider,
               &VenueLookupsNotifier::fetchAllLocations,
               {.kind = ButtonKind::outlined, .icon = AppIcon::place, .padding = buttonPadding}},
    };
    return all;
}

QList<Shared<Venue>> lacking(const QList<Shared<Venue>> &venues, bool (*lacks)(const Venue &)) {
    QList<Shared<Venue>> found;
    for (const auto &venue : venues)
        if (lacks(*venue)) found << venue;
    return found;
}

} // namespace

VenueLookupButtons::VenueLookupButtons(Scope &scope, const QString &tourId, QWidget *parent) : QWidget(parent) {
    auto *row = new TileLayout(this, {.minimumWidth = 260, .maximumColumns = 2});
    for (size_t i = 0; i < kinds.size(); ++i) {
        const Lookup &lookup = lookups()[i];
        kinds[i].button = new Button(lookup.name, lookup.look);
        row->addWidget(kinds[i].button);
        connect(kinds[i].button, &Button::clicked, this, [this, &scope, tourId, i, &lookup] {
            if (kinds[i].isRunning) return scope.notifier(lookup.work(tourId)).stop();
            (void)(scope.notifier(venueLookupsProvider(tourId)).*lookup.fetch)(lacking(venues, lookup.lacks));
        });
    }
    for (size_t i = 0; i < kinds.size(); ++i)
        scope.watch(lookups()[i].work(tourId), this, [this, i](const WorkProgress &progress) {
            if (std::exchange(kinds[i].isRunning, progress.isRunning) != progress.isRunning) count();
        });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        isReadOnly = rights.isReadOnly;
        count();
    });
}

void VenueLookupButtons::setVenues(const QList<Shared<Venue>> &listed) {
    venues = listed;
    count();
}

void VenueLookupButtons::count() {
    if (!isVisible()) return;
    for (size_t i = 0; i < kinds.size(); ++i) {
        const Lookup &lookup = lookups()[i];
        const auto missing = std::ranges::count_if(venues, [&](const auto &venue) { return lookup.lacks(*venue); });
        const auto &[button, isRunning] = kinds[i];
        button->setText(isRunning ? lookup.stop : lookup.name.arg(missing));
        button->setEnabled(isRunning || (missing > 0 && !isReadOnly));
    }
}

void VenueLookupButtons::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    count();
}
