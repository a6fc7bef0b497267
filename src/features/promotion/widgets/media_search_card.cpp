#include "features/promotion/widgets/media_search_card.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/when_shown.h"
#include "core/widgets/whole_number.h"
#include "features/promotion/providers/local_media.h"
#include "features/shared/widgets/app_control_tile.h"
#include "features/shared/widgets/location_autocomplete_field.h"
#include "features/shared/widgets/multi_select_dropdown.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/tours/domain/venue.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/work/widgets/work_strip.h"

#include <QButtonGroup>

MediaSearchCard::MediaSearchCard(Scope &scope, const QString &tour, std::function<void(bool)> onPlacesChanged)
    : Card({.radius = Radius::large}), scope(scope), tourId(tour), onPlaces(std::move(onPlacesChanged)) {
    find = new Button({}, {.kind = ButtonKind::filled, .icon = AppIcon::search, .minimumHeight = ButtonHeight::main});
    connect(find, &Button::clicked, this, &MediaSearchCard::search);
    auto *titles = new QVBoxLayout;
    titles->setSpacing(Space::xs);
    titles->addWidget(new TextLabel("Find Local Media Outlets", {.role = TextRole::titleMedium, .weight = 700}));
    titles->addWidget(new TextLabel("Search for press, radio stations, blogs, and TV coverage by venue or city.",
                                    {.color = AppColors::subtleText}));
    auto *column = columnIn(this, Space::l);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    column->addLayout(titles);
    column->addWidget(guarded(scope, tourId, makePlaces()));
    column->addWidget(guarded(scope, tourId, makeSurroundings()));
    column->addWidget(new WorkStrip(scope, mediaSearchWorkProvider(tourId)));
    column->addWidget(find);

    const auto follow = whenShown(this, [this] {
        if (const auto tour = this->scope.read(tourProvider(tourId)).value()) showTour(*tour);
    });
    scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
    scope.watch(mediaSearchWorkProvider(tourId), this, [this](const WorkProgress &) { arrange(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { arrange(); });
}

// ---- its parts ----

QWidget *MediaSearchCard::makePlaces() {
    auto *ways = new WorkspaceNavigation({{"By Venue", AppIcon::venue}, {"By Location", AppIcon::place}});
    venues = new MultiSelectDropdown<QString>({.label = "Select Venues",
                                               .onChanged =
                                                   [this](const QStringList &keys) {
                                                       form.venues = keys;
                                                       arrange();
                                                   },
                                               .hint = "Select one or more venues",
                                               .allSelectedText = "All",
                                               .countNoun = "venues",
                                               .contentPadding = {14, 12}});
    location = new LocationAutocompleteField(
        scope, {.label = "Search by Location (e.g., \"Dublin, Ireland\")", .icon = AppIcon::place});
    location->hide();
    connect(ways, &WorkspaceNavigation::selected, this, [this](int way) {
        form.isAroundVenues = way == 0;
        venues->setVisible(form.isAroundVenues);
        location->setVisible(!form.isAroundVenues);
        arrange();
        onPlaces(form.isAroundVenues);
    });
    connect(location, &TextField::textChanged, this, [this](const QString &text) {
        form.location = text;
        arrange();
    });
    connect(location, &TextField::submitted, this, [this] {
        if (!find->isEnabled() || find->isBusy()) return;
        find->setFocus(); // which closes the list of places
        search();
    });
    auto *places = new QWidget;
    auto *column = columnIn(places, Space::l);
    column->addWidget(ways);
    column->addWidget(venues);
    column->addWidget(location);
    return places;
}

QWidget *MediaSearchCard::makeSurroundings() {
    auto *tile =
        new AppControlTile("Include surrounding areas", false, "Search for outlets in nearby surrounding areas.");
    auto *radius = new TextField({.label = "Radius", .hint = "e.g., 50"});
    keepToWholeNumber(radius->lineEdit(), 4);
    connect(radius, &TextField::textChanged, this, [this](const QString &text) { form.radius = text; });
    auto *distance = new QWidget;
    auto *row = rowIn(distance, Space::m);
    row->addWidget(radius, 1);
    row->addWidget(makeUnits(), 0, Qt::AlignBottom);
    distance->hide();
    connect(tile, &AppControlTile::changed, this, [this, distance](bool isOn) {
        form.hasSurroundings = isOn;
        distance->setVisible(isOn);
    });
    auto *part = new QWidget;
    auto *column = columnIn(part, Space::s);
    column->addWidget(tile);
    column->addWidget(distance);
    return part;
}

QWidget *MediaSearchCard::makeUnits() {
    auto *units = new QWidget;
    auto *row = new QHBoxLayout(units);
    auto *choice = new QButtonGroup(units);
    for (const char *unit : {"km", "mi"}) {
        auto *button = new Button(unit, {.kind = ButtonKind::segmented, .padding = QSize(14, 12)});
        button->setCheckable(true);
        button->setChecked(unit == form.radiusUnit);
        choice->addButton(button);
        row->addWidget(button);
        connect(button, &Button::clicked, this, [this, unit] { form.radiusUnit = unit; });
    }
    return units;
}

// ---- what it shows and does ----

void MediaSearchCard::showTour(const Tour &tour) {
    QSet<QString> searched;
    for (const auto &outlet : tour.savedMedia) searched << outlet->searchSource;
    QList<MultiSelectDropdownItem<QString>> items;
    QStringList gone = form.venues;
    for (const auto &venue : tour.savedVenues) {
        const QString key = venue->key();
        const QString mark = searched.contains(venue->venueName) ? " ✓" : "";
        labels[key] = venue->venueName + " (" + venue->location + ")" + mark;
        items.emplaceBack(key, labels[key]);
        gone.removeOne(key);
    }
    for (const QString &key : std::as_const(gone)) items.emplaceBack(key, labels.value(key, key));
    venues->setItems(items);
    arrange();
}

void MediaSearchCard::arrange() {
    const auto tour = scope.read(tourProvider(tourId)).value();
    const bool isRunning = scope.read(mediaSearchWorkProvider(tourId)).isRunning;
    find->setText(tour && wasSearched(form, *tour) ? "Find More Media Outlets" : "Find Media Outlets");
    find->setBusy(isRunning);
    find->setEnabled(!form.isEmpty() && !scope.read(tourRightsProvider(tourId)).isReadOnly);
    setPlainToolTip(find, form.isEmpty() ? "Start typing a location or select a Venue" : QString());
}

void MediaSearchCard::search() {
    if (const auto tour = scope.read(tourProvider(tourId)).value())
        (void)scope.notifier(localMediaProvider(tourId)).findLocalMedia(searchFor(form, *tour));
}
