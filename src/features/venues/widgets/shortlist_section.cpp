#include "features/venues/widgets/shortlist_section.h"

#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/flow_layout.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/steady_column.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/when_shown.h"
#include "core/widgets/wrap_layout.h"
#include "features/itinerary/domain/itinerary_venues.h"
#include "features/itinerary/providers/venue_dates_notifier.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/venue.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/venues/domain/venue_facts.h"
#include "features/venues/domain/venue_list.h"
#include "features/venues/providers/venue_filters_notifier.h"
#include "features/venues/providers/venue_lookups_notifier.h"
#include "features/venues/widgets/add_venue.h"
#include "features/venues/widgets/saved_venue_card.h"
#include "features/venues/widgets/venue_import_dialogs.h"
#include "features/work/widgets/work_strip.h"

#include <QBoxLayout>

namespace {

constexpr int wideBar = 700, narrowestSearch = 200, usualCard = 230;

const ButtonLook barButton{.kind = ButtonKind::outlined, .padding = QSize(Space::m, Space::m), .fontSize = 13};

ButtonLook withIcon(ButtonLook look, AppIcon icon) {
    look.icon = icon;
    return look;
}

// The search field takes what the controls leave of their row. Where that is too little it has a row of its own.
class BarLayout : public FlowLayout {
public:
    using FlowLayout::FlowLayout;
    Qt::Orientations expandingDirections() const override { return Qt::Horizontal; }
    QSize sizeHint() const override { return {scaled(1000), heightForWidth(scaled(1000))}; } // in one row

protected:
    int place(const QRect &box, bool move) const override {
        QLayoutItem *search = itemAt(0), *controls = itemAt(1);
        const int fieldHeight = search->sizeHint().height(), wanted = controls->sizeHint().width();
        const int left = box.width() - wanted - Space::m;
        if (box.width() <= wideBar || left < scaled(narrowestSearch)) {
            const int height = controls->heightForWidth(box.width()), top = fieldHeight + Space::m;
            if (move) search->setGeometry({box.topLeft(), QSize(box.width(), fieldHeight)});
            if (move) controls->setGeometry({box.left(), box.top() + top, box.width(), height});
            return top + height;
        }
        const int height = std::max(fieldHeight, controls->heightForWidth(wanted));
        if (move) search->setGeometry({box.left(), box.top() + (height - fieldHeight) / 2, left, fieldHeight});
        if (move) controls->setGeometry({box.right() + 1 - wanted, box.top(), wanted, height});
        return height;
    }
};

QWidget *makeInvitation() {
    auto *panel = new Card({.radius = Radius::large});
    panel->setMinimumHeight(260);
    panel->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed);
    auto *column = new QVBoxLayout(panel);
    column->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    column->setSpacing(Space::s);
    column->addStretch();
    column->addWidget(new IconLabel(AppIcon::starOutline, {.color = &AppTheme::hint, .size = 40}), 0, Qt::AlignHCenter);
    column->addWidget(
        new TextLabel("No saved venues yet", {.role = TextRole::titleMedium, .alignment = Qt::AlignCenter}));
    column->addWidget(new TextLabel("Import from CSV or add venues manually above.",
                                    {.color = AppColors::subtleText, .alignment = Qt::AlignCenter}));
    column->addStretch();
    return panel;
}

class Shortlist : public QWidget {
public:
    Shortlist(Scope &scope, const QString &tourId, std::function<void()> findVenues);

private:
    QWidget *makeBar();
    void showTour(const Tour &tour);
    void showFilters(const VenueFilters &now);
    void showActions();
    enum class Order { Anew, AsSeen };
    void showVenues(Order order);
    QList<Shared<Venue>> inSight() const;
    void showStates();
    SavedVenueState stateOf(const Shared<Venue> &venue) const;
    Task<> checkAvailability();
    Task<> add();

    Scope &scope;
    const QString tourId;
    const std::function<void()> findVenues;

    QList<Shared<Venue>> saved;
    QSet<QString> inItinerary; // keys
    VenueList list;            // of the saved ones
    VenueFilters filters;
    QList<Shared<Venue>> shown;
    QHash<QString, qint64> numbers; // of the rows, by the keys of their venues
    bool isReadOnly = false;

    TextField *const search;
    CustomDropdown<VenueSortBy> *sort;
    Button *const check, *const import, *const addition;
    QWidget *const invitation, *const noMatch;
    LazyRows *const rows;
};

Shortlist::Shortlist(Scope &scope, const QString &tour, std::function<void()> findVenues)
    : scope(scope),
      tourId(tour),
      findVenues(std::move(findVenues)),
      filters(scope.read(venueFiltersProvider(tourId))),
      search(new TextField({.hint = "Search saved venues...",
                            .text = filters.savedListSearchTerm,
                            .icon = AppIcon::search,
                            .clearToolTip = "Clear search"})),
      check(new Button("Check Availability", withIcon(barButton, AppIcon::eventDone))),
      import(new Button("Import CSV", withIcon(barButton, AppIcon::importFile))),
      addition(new Button("Add Venue", withIcon(barButton, AppIcon::add))),
      invitation(makeInvitation()),
      noMatch(new TextLabel("No venues match your search.",
                            {.color = AppColors::subtleText, .alignment = Qt::AlignCenter})),
      rows(new LazyRows([this](int place) { return new SavedVenueCard(this->scope, tourId, stateOf(shown[place])); },
                        [](int) { return scaled(usualCard); }, Space::m)) {
    rows->letGo([](const QWidget &card) { return !static_cast<const SavedVenueCard &>(card).isInUse(); });
    auto *column = new SteadyColumn(this);
    column->setSpacing(Space::m);
    column->addWidget(makeBar());
    column->addWidget(new WorkStrip(scope, availabilityWorkProvider(tourId)));
    column->addWidget(importProgress(scope, tourId));
    column->addSpacing(Space::s);
    for (QWidget *each : QWidgetList{invitation, noMatch, rows}) {
        column->addWidget(each, SteadyColumn::last);
        each->hide();
    }

    const auto follow = whenShown(this, [this] {
        if (const auto tour = this->scope.read(tourProvider(tourId)).value()) showTour(*tour);
    });
    scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
    scope.watch(venueFiltersProvider(tourId), this, [this](const VenueFilters &now) { showFilters(now); });
    scope.watch(venueLookupsProvider(tourId), this, [this](const auto &) { showStates(); });
    scope.watch(venueDatesProvider(tourId), this, [this](const auto &) { showStates(); });
    scope.watch(availabilityWorkProvider(tourId), this, [this](const auto &) { showActions(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) {
        isReadOnly = rights.isReadOnly;
        showActions();
        showStates();
    });
}

// ---- the bar above ----

QWidget *Shortlist::makeBar() {
    QList<DropdownItem<VenueSortBy>> orders;
    for (int order = 0; order <= int(VenueSortBy::NotAddedToTour); ++order)
        orders.append({VenueSortBy(order), labelOf(VenueSortBy(order), true)});
    VenueFiltersNotifier &notifier = scope.notifier(venueFiltersProvider(tourId));
    sort = new CustomDropdown<VenueSortBy>(
        {.label = "Sort By",
         .value = filters.savedListSortBy,
         .items = orders,
         .onChanged = [&notifier](VenueSortBy order) { notifier.setSavedListSortBy(order); },
         .contentPadding = {Space::m, 11}});
    sort->setFixedWidth(scaled(200));
    connect(search, &TextField::textEdited, &notifier, &VenueFiltersNotifier::setSavedListSearchTerm);
    connect(check, &Button::clicked, this, [this] { (void)checkAvailability(); });
    connect(import, &Button::clicked, this, [this] { (void)importVenues(this, scope, tourId); });
    connect(addition, &Button::clicked, this, [this] { (void)add(); });

    auto *controls = new QWidget;
    auto *wrapped = new WrapLayout(controls, {Space::s, Space::s});
    for (QWidget *control : QWidgetList{sort, check, import, addition}) wrapped->addWidget(control);
    auto *bar = new QWidget;
    auto *layout = new BarLayout(bar);
    layout->addWidget(search);
    layout->addWidget(controls);
    return bar;
}

void Shortlist::showActions() {
    const WorkProgress work = scope.read(availabilityWorkProvider(tourId));
    check->setText(work.isRunning ? QString("Checking %1/%2…").arg(work.done).arg(work.total) : "Check Availability");
    check->setIcon(work.isRunning ? AppIcon::loading : AppIcon::eventDone);
    check->setBusy(work.isRunning);
    check->setEnabled(work.isRunning || (!isReadOnly && !saved.isEmpty()));
    import->setEnabled(!isReadOnly);
    addition->setEnabled(!isReadOnly);
}

Task<> Shortlist::checkAvailability() {
    const auto count =
        std::ranges::count_if(saved, [](const auto &venue) { return isLookupableVenueId(venue->venueId); });
    if (count == 0)
        co_return showSnackBar({.text = "No saved venues have a Songkick id we can look up. Add venues from the finder "
                                        "or wizard to enable availability checks.",
                                .context = this});
    const QString text = QString("This will check Songkick + Bandsintown for %1 and block any dates that already "
                                 "have a confirmed show.")
                             .arg(counted(count, "venue"));
    if (co_await showConfirmationDialog(this, "Check availability for all venues?", text, "Check Availability"))
        co_await scope.notifier(venueLookupsProvider(tourId)).checkAvailabilityForAllSavedVenues();
}

Task<> Shortlist::add() {
    const auto answer = co_await addVenue(scope, this, tourId);
    if (answer == VenueAddition::Choosing) findVenues();
    if (answer == VenueAddition::Saved) showVenues(Order::Anew); // the user looks for it in its place
}

// ---- the venues ----

void Shortlist::showTour(const Tour &tour) {
    const ItineraryVenues itinerary(itineraryOf(tour));
    QSet<QString> keys, usedKeys;
    QList<Shared<Venue>> venues, used;
    for (const auto &venue : tour.savedVenues) {
        const QString key = venue->key();
        if (keys.contains(key)) continue; // each has one card
        keys << key;
        venues << venue;
        if (!itinerary.holds(*venue)) continue;
        usedKeys << key;
        used << venue;
    }
    if (venues == saved && usedKeys == inItinerary && !shown.isEmpty()) return showStates(); // it may have other days
    saved = venues;
    inItinerary = usedKeys;
    list = VenueList(saved, used);
    showActions();
    showVenues(Order::AsSeen);
}

void Shortlist::showFilters(const VenueFilters &now) {
    if (now == filters) return;
    filters = now;
    sort->setValue(filters.savedListSortBy);
    search->setText(filters.savedListSearchTerm);
    showVenues(Order::Anew);
}

void Shortlist::showVenues(Order order) {
    const auto wanted =
        list.shown({.mainListSearchTerm = filters.savedListSearchTerm, .mainListSortBy = filters.savedListSortBy});
    shown = order == Order::Anew ? wanted : list.holding(inSight(), wanted).venues;
    QList<qint64> keys;
    for (const auto &venue : std::as_const(shown)) {
        const auto number = numbers.constFind(venue->key());
        keys << (number == numbers.cend() ? *numbers.insert(venue->key(), numbers.size()) : *number);
    }
    rows->setKeys(keys);
    showStates();
    invitation->setVisible(saved.isEmpty());
    noMatch->setVisible(!saved.isEmpty() && shown.isEmpty());
    rows->setVisible(!shown.isEmpty());
}

QList<Shared<Venue>> Shortlist::inSight() const {
    QList<Shared<Venue>> venues;
    for (int place = 0; place < rows->count(); ++place)
        if (const QWidget *card = rows->row(place); card && !card->visibleRegion().isEmpty()) venues << shown[place];
    return venues;
}

void Shortlist::showStates() {
    for (int place = 0; place < rows->count(); ++place)
        if (QWidget *card = rows->row(place)) static_cast<SavedVenueCard *>(card)->setState(stateOf(shown[place]));
}

SavedVenueState Shortlist::stateOf(const Shared<Venue> &venue) const {
    const QString key = venue->key();
    const auto tour = scope.read(tourProvider(tourId)).value();
    return {.venue = venue,
            .freeDays = tour ? freeDaysIn(*tour, *venue) : 0,
            .isInItinerary = inItinerary.contains(key),
            .isFindingContact = scope.read(venueLookupsProvider(tourId)).loadingContactKeys.contains(key),
            .isFindingDates = scope.read(venueDatesProvider(tourId)).contains(key),
            .isReadOnly = isReadOnly};
}

} // namespace

ShortlistSection::ShortlistSection(Scope &scope, const QString &tourId, std::function<void()> findVenues,
                                   ExpandableSectionController *controller, QWidget *parent)
    : ExpandableSection({.title = "Your shortlist",
                         .child = new Shortlist(scope, tourId, std::move(findVenues)),
                         .storageKey = "venue-shortlist-" + tourId,
                         .controller = controller},
                        parent) {
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
        const auto count = tour.hasValue() ? (*tour.data)->savedVenues.size() : 0;
        setSubtitle(counted(count, "saved venue") + ". Review contacts and add shows to your itinerary.");
    });
}
