#include "features/venues/widgets/venue_filter_panel.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/tile_layout.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/providers/venue_filters_notifier.h"

#include <QBoxLayout>
#include <QKeyEvent>

namespace {

constexpr int widthForTwoColumns = 769;
constexpr QSize fieldPadding{12, 9};

struct Filter {
    const char *label, *allChosen, *unit;
    QStringList VenueFilterOptions::*options;
    QStringList VenueFilters::*selected;
    void (VenueFiltersNotifier::*toggle)(const QString &option);
};
constexpr std::array venueFilters{
    Filter{"Artist", "All Artists", "Items", &VenueFilterOptions::artists, &VenueFilters::mainListSelectedArtists,
           &VenueFiltersNotifier::toggleMainListArtistFilter},
    Filter{"Country/Region", "All Countries", "Countries/Regions", &VenueFilterOptions::countries,
           &VenueFilters::mainListSelectedCountries, &VenueFiltersNotifier::toggleMainListCountryFilter},
    Filter{"City", "All Cities", "Items", &VenueFilterOptions::cities, &VenueFilters::mainListSelectedCities,
           &VenueFiltersNotifier::toggleMainListCityFilter},
    Filter{"Capacity", "All Sizes", "Items", &VenueFilterOptions::sizeRanges, &VenueFilters::mainListSelectedSizeRanges,
           &VenueFiltersNotifier::toggleMainListSizeRangeFilter},
    Filter{"Venue Type", "All Types", "Items", &VenueFilterOptions::venueTypes,
           &VenueFilters::mainListSelectedVenueTypes, &VenueFiltersNotifier::toggleMainListVenueTypeFilter},
};

QList<DropdownItem<VenueSortBy>> orders() {
    QList<DropdownItem<VenueSortBy>> orders;
    for (int order = 0; order <= int(VenueSortBy::NotAddedToTour); ++order)
        orders << DropdownItem<VenueSortBy>{VenueSortBy(order), labelOf(VenueSortBy(order))};
    return orders;
}

QWidget *columnOf(std::initializer_list<QWidget *> fields) {
    auto *widget = new QWidget;
    auto *column = columnIn(widget, Space::m);
    for (QWidget *field : fields) column->addWidget(field);
    column->addStretch();
    return widget;
}

} // namespace

VenueFilterPanel::VenueFilterPanel(Scope &scope, const QString &tourId, Options offered, QWidget *parent)
    : QWidget(parent), options(std::move(offered)) {
    auto *notifier = &scope.notifier(venueFiltersProvider(tourId));
    order = new CustomDropdown<VenueSortBy>(
        {.label = "Sort",
         .items = orders(),
         .onChanged = [notifier](VenueSortBy chosen) { notifier->setMainListSortBy(chosen); },
         .hint = "Sort: " + labelOf(VenueSortBy::NameAZ),
         .contentPadding = fieldPadding});
    for (size_t i = 0; i < fields.size(); ++i) {
        const Filter &filter = venueFilters[i];
        fields[i] = new MultiSelectDropdown<QString>(
            {.label = filter.label,
             .onItemToggled = [notifier, &filter](const QString &option) { (notifier->*filter.toggle)(option); },
             .allSelectedText = filter.allChosen,
             .countNoun = filter.unit,
             .contentPadding = fieldPadding});
        fields[i]->installEventFilter(this);
    }
    auto *clear = new Button("Clear Filters", {.kind = ButtonKind::text});
    connect(clear, &Button::clicked, notifier, &VenueFiltersNotifier::resetMainListFilters);

    auto *right = columnOf({fields[2], fields[3], fields[4]});
    static_cast<QBoxLayout *>(right->layout())->addWidget(clear, 0, Qt::AlignRight);
    auto *columns = new TileLayout(this, {.breakpoints = {widthForTwoColumns}});
    columns->addWidget(columnOf({order, fields[0], fields[1]}));
    columns->addWidget(right);

    scope.watch(venueFiltersProvider(tourId), this, [this](const VenueFilters &now) { show(now); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        for (auto *field : fields) field->setEnabled(!rights.isReadOnly);
    });
}

void VenueFilterPanel::show(const VenueFilters &now) {
    const bool hasOtherCities = now.mainListSelectedCountries != filters.mainListSelectedCountries;
    filters = now;
    if (hasOtherCities && isVisible()) offer();
    for (size_t i = 0; i < fields.size(); ++i) {
        const QStringList &selected = filters.*venueFilters[i].selected;
        if (fields[i]->selected() != selected) fields[i]->setSelected(selected);
    }
    showOrder();
}

void VenueFilterPanel::showOrder() {
    const VenueSortBy chosen = filters.mainListSortBy;
    const auto &column = filters.mainListColumnSort;
    const bool narrows = chosen == VenueSortBy::AddedToTour || chosen == VenueSortBy::NotAddedToTour;
    QStringList names;
    if (!column || narrows) names << labelOf(chosen);
    if (column) names << labelOf(column->column);
    const bool isUsual = !column && chosen == VenueSortBy::NameAZ;
    order->setValue(isUsual || column ? std::nullopt : std::optional(chosen)); // else it could not be chosen again
    order->setDisplayText(isUsual ? QString() : "Sort: " + names.join(", "));
}

void VenueFilterPanel::offer() {
    const VenueFilterOptions offered = options(filters.mainListSelectedCountries);
    for (size_t i = 0; i < fields.size(); ++i) {
        if (fields[i]->isOpen()) continue;
        QList<MultiSelectDropdownItem<QString>> items;
        for (const QString &option : offered.*venueFilters[i].options) items << option;
        fields[i]->setItems(items);
    }
}

bool VenueFilterPanel::eventFilter(QObject *field, QEvent *event) {
    const auto isTab = [event] {
        const int key = static_cast<QKeyEvent *>(event)->key();
        return key == Qt::Key_Tab || key == Qt::Key_Backtab;
    };
    const bool opens = event->type() == QEvent::MouseButtonPress || (event->type() == QEvent::KeyPress && !isTab());
    if (opens && !static_cast<DropdownField *>(field)->isOpen()) offer();
    return QWidget::eventFilter(field, event);
}

void VenueFilterPanel::showEvent(QShowEvent *event) {
    QWidget::showEvent(event);
    offer();
}
