#include "features/venues/widgets/venue_lookup_buttons.h"

#include "core/widgets/button.h"
#include "core/widgets/tile_layout.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/venue_lookups_notifier.h"

namespace {

constexpr QSize buttonPadding{24, 12};

struct Lookup {
    QString name, stop;
    QList<Shared<Venue>> ListedVenues::*lacking;
    const NotifierFamily<LongWork> &work;
    Task<> (VenueLookupsNotifier::*fetch)(QList<Shared<Venue>>);
    ButtonLook look;
};

const std::array<Lookup, 2> &lookups() {
    static const std::array<Lookup, 2> all{
        Lookup{"Get Capacities (%1)",
               "Cancel Fetching",
               &ListedVenues::withoutCapacity,
               capacityWorkProvider,
               &VenueLookupsNotifier::fetchAllCapacities,
               {.kind = ButtonKind::filled, .icon = AppIcon::group, .padding = buttonPadding}},
        Lookup{"Get Map Locations (%1)",
               "Cancel",
               &ListedVenues::withoutPlace,
               locationWorkProvider,
               &VenueLookupsNotifier::fetchAllLocations,
               {.kind = ButtonKind::outlined, .icon = AppIcon::place, .padding = buttonPadding}},
    };
    return all;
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
            (void)(scope.notifier(venueLookupsProvider(tourId)).*lookup.fetch)(kinds[i].lacking);
        });
    }
    for (size_t i = 0; i < kinds.size(); ++i)
        scope.watch(lookups()[i].work(tourId), this, [this, i](const WorkProgress &progress) {
            if (std::exchange(kinds[i].isRunning, progress.isRunning) != progress.isRunning) arrange();
        });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        isReadOnly = rights.isReadOnly;
        arrange();
    });
}

void VenueLookupButtons::setVenues(const ListedVenues &listed) {
    for (size_t i = 0; i < kinds.size(); ++i) kinds[i].lacking = listed.*lookups()[i].lacking;
    arrange();
}

void VenueLookupButtons::arrange() {
    for (size_t i = 0; i < kinds.size(); ++i) {
        const auto &[button, lacking, isRunning] = kinds[i];
        button->setText(isRunning ? lookups()[i].stop : lookups()[i].name.arg(lacking.size()));
        button->setIcon(isRunning ? AppIcon::close : lookups()[i].look.icon);
        button->setEnabled(isRunning || (!lacking.isEmpty() && !isReadOnly));
    }
}
