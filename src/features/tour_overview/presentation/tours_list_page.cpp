#include "features/tour_overview/presentation/tours_list_page.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/open_below.h"
#include "core/widgets/page_width.h"
#include "core/widgets/pill.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_field.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/artists/presentation/artist_management_dialog.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/shared/widgets/alert_dialog.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/empty_state.h"
#include "features/shared/widgets/multi_select_dropdown.h"
#include "features/tour_overview/providers/tours_list_providers.h"
#include "features/tour_overview/widgets/tour_cards_view.h"
#include "features/tour_setup/presentation/tour_setup.h"
#include "features/tours/providers/background_tour_provider.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/tours/providers/workspace_providers.h"
#include "features/workspace/providers/sidebar_providers.h"

#include <QActionGroup>
#include <QBoxLayout>
#include <QCheckBox>
#include <QMenu>
#include <QShortcut>

namespace {

constexpr std::pair<TourSortOrder, const char *> orders[] = {{TourSortOrder::Alphabetical, "Alphabetical"},
                                                             {TourSortOrder::TourDate, "Date (of Tour)"},
                                                             {TourSortOrder::DateCreated, "Date Created"}};

ButtonLook chipLook(TourStatusFilter status, bool isSelected) {
    ButtonLook look{.kind = ButtonKind::outlined, .radius = ButtonHeight::row / 2, .minimumHeight = ButtonHeight::row};
    look.foreground = AppColors::subtleText;
    look.background = AppColors::cardBackground;
    look.border = AppColors::divider;
    if (!isSelected) return look;
    if (status == TourStatusFilter::Completed) {
        look.background = ThemeColor([] { return withOpacity(AppColors::subtleText(), 0.15); });
        look.border = AppColors::subtleText;
        return look;
    }
    look.foreground = &AppTheme::selectedTab;
    look.background = ThemeColor([] { return withOpacity(AppTheme::current().primary, 0.15); });
    look.border = &AppTheme::primary;
    return look;
}

QWidget *makeBar(Scope &scope) {
    auto *bar = new QWidget;
    auto *row = rowIn(bar, Space::s);
    auto *count = new Pill;
    row->addWidget(new TextLabel("Your Tours", {.role = TextRole::titleLarge, .maxLines = 1}));
    row->addWidget(count);
    row->addStretch();
    scope.watch(listedToursProvider, count,
                [count](const TourRefs &listed) { count->setText(QString::number(listed.size())); });
    return bar;
}

QWidget *makeManageArtists(Scope &scope) {
    auto *manage = new Button(
        "Manage Artists", {.kind = ButtonKind::outlined, .icon = AppIcon::group, .minimumHeight = ButtonHeight::bar});
    QObject::connect(manage, &Button::clicked, manage,
                     [&scope, manage] { (void)showArtistManagementDialog(scope, manage); });
    return manage;
}

QWidget *makeArtistFilter(Scope &scope, QWidget *parent) {
    auto *dropdown = new MultiSelectDropdown<QString>(
        {
            .label = "Filter by Artist",
            .onChanged = [&scope](const QStringList &keys) { scope.write(selectedArtistFilterProvider, keys); },
            .allSelectedText = "All Artists",
            .countNoun = "Artists",
            .footerBuilder =
                [&scope](const auto &list) { return makeManageArtistsRow(scope, "Manage Artists", list.close); },
        },
        parent);
    const auto show = [&scope, dropdown](const auto &) {
        QStringList chosen = scope.read(selectedArtistFilterProvider);
        QList<MultiSelectDropdownItem<QString>> items;
        QStringList offered;
        for (const ArtistChoice &choice : scope.read(artistChoicesProvider)) {
            items.emplace_back(choice.key, choice.name);
            offered << choice.key;
        }
        chosen.removeIf([&offered](const QString &key) { return !offered.contains(key); });
        dropdown->setItems(items);
        dropdown->setSelected(chosen);
        dropdown->setVisible(!items.isEmpty());
    };
    scope.watch(artistChoicesProvider, dropdown, show);
    scope.watch(selectedArtistFilterProvider, dropdown, show);
    return dropdown;
}

QWidget *makeAllCountries(Scope &scope, const MultiSelectActions<QString> &list) { // ticks them all, or none
    const QStringList all = scope.read(tourCountriesProvider);
    const bool areAllChosen = list.selected.size() == all.size();
    auto *line = new QWidget;
    auto *row = rowIn(line, Space::m);
    row->setContentsMargins(Space::l, Space::s, Space::l, Space::s);
    auto *box = new QCheckBox;
    box->setChecked(areAllChosen);
    box->setAttribute(Qt::WA_TransparentForMouseEvents); // the whole line takes the click
    row->addWidget(box);
    row->addWidget(new TextLabel("All Countries", {.maxLines = 1}));
    if (areAllChosen) row->addWidget(new Pill("ALL"));
    row->addStretch();
    auto *area = new AppTapArea(line);
    area->setFocusPolicy(Qt::NoFocus); // which stays with the list
    box->setFocusPolicy(Qt::NoFocus);
    area->setAccessibleName("All Countries");
    QObject::connect(area, &AppTapArea::clicked, area,
                     [list, all, areAllChosen] { list.select(areAllChosen ? QStringList() : all); });
    return area;
}

QWidget *makeCountryFilter(Scope &scope, QWidget *parent) {
    auto *dropdown = new MultiSelectDropdown<QString>(
        {
            .label = "Filter by Country",
            .onChanged = [&scope](const QStringList &chosen) { scope.write(selectedCountryFilterProvider, chosen); },
            .allSelectedText = "All Countries",
            .countNoun = "Countries",
            .headerBuilder = [&scope](const auto &list) { return makeAllCountries(scope, list); },
        },
        parent);
    const auto show = [&scope, dropdown](const auto &) {
        const QStringList offered = scope.read(tourCountriesProvider);
        QStringList chosen = scope.read(selectedCountryFilterProvider);
        chosen.removeIf([&offered](const QString &country) { return !offered.contains(country); });
        dropdown->setItems({offered.begin(), offered.end()});
        dropdown->setSelected(chosen);
        dropdown->setVisible(!offered.isEmpty());
    };
    scope.watch(tourCountriesProvider, dropdown, show);
    scope.watch(selectedCountryFilterProvider, dropdown, show);
    return dropdown;
}

} // namespace

WindowPage toursListPage() {
    return {.title = {},
            .make = [](const WindowPageRequest &request) -> QWidget * { return new ToursListPage(request.scope); },
            .makeBar =
                [](const WindowPageRequest &request) {
                    QWidget *bar = makeBar(request.scope);
                    request.scope.write(listedStatusProvider, request.status); // which the bar holds
                    return bar;
                }};
}

ToursListPage::ToursListPage(Scope &scope) : scope(scope) {
    auto *page = new QWidget;
    auto *column = columnIn(page, Space::m);
    auto *cards = new TourCardsView(scope);
    QWidget *notice = makeNotice();
    for (QWidget *part : {makeSearch(cards), makeFilters(), makeStatusRow()}) {
        part->layout()->setContentsMargins(besideCards, 0, besideCards, 0);
        column->addWidget(part);
    }
    column->addWidget(cards, 1);
    column->addWidget(notice, 1);
    setLayout(inPageWidth(page));
    connect(cards, &TourCardsView::opened, this, [this](const Shared<Tour> &tour) { (void)open(tour); });
    scope.watch(listedToursProvider, this, [cards, notice](const TourRefs &listed) {
        cards->setVisible(!listed.isEmpty());
        notice->setVisible(listed.isEmpty());
    });
}

// ---- its parts ----

QWidget *ToursListPage::makeSearch(QWidget *found) {
    auto *search = new QWidget;
    auto *row = new QBoxLayout(QBoxLayout::LeftToRight, search);
    row->setSpacing(Space::m);
    auto *field = new TextField({.hint = "Search tours...",
                                 .icon = AppIcon::search,
                                 .clearToolTip = "Clear search",
                                 .padding = {Space::m, 10}});
    QWidget *manage = makeManageArtists(scope);
    row->addWidget(field, 1);
    row->addWidget(manage);
    followWidth(search,
                [row](bool wide) { row->setDirection(wide ? QBoxLayout::LeftToRight : QBoxLayout::BottomToTop); });
    scope.watch(tourSearchQueryProvider, field, [field](const QString &query) { field->setText(query); });
    connect(field, &TextField::textEdited, this,
            [this](const QString &text) { scope.write(tourSearchQueryProvider, text); });
    new QShortcut(
        Qt::Key_Down, field->lineEdit(), found, [found] { found->setFocus(Qt::TabFocusReason); }, Qt::WidgetShortcut);
    return search;
}

QWidget *ToursListPage::makeFilters() {
    auto *filters = new QWidget(this); // it may be shown at once, which would make it a window
    auto *row = rowIn(filters, Space::m);
    row->addWidget(makeArtistFilter(scope, filters), 1);
    row->addWidget(makeCountryFilter(scope, filters), 1);
    const auto show = [this, filters](const auto &) {
        filters->setVisible(!scope.read(artistChoicesProvider).isEmpty() ||
                            !scope.read(tourCountriesProvider).isEmpty());
    };
    scope.watch(artistChoicesProvider, filters, show);
    scope.watch(tourCountriesProvider, filters, show);
    return filters;
}

QWidget *ToursListPage::makeStatusRow() {
    auto *statuses = new QWidget;
    auto *row = rowIn(statuses, Space::s);
    for (const auto &[status, name] :
         {std::pair(TourStatusFilter::All, "All"), std::pair(TourStatusFilter::Upcoming, "Upcoming"),
          std::pair(TourStatusFilter::Completed, "Completed")}) {
        auto *chip = new Button(name, chipLook(status, false));
        row->addWidget(chip);
        connect(chip, &Button::clicked, this, [this, status] { scope.write(listedStatusProvider, status); });
        scope.watch(listedStatusProvider, chip, [chip, status](TourStatusFilter chosen) {
            chip->setLook(chipLook(status, chosen == status));
            chip->setAccessibleDescription(chosen == status ? "Chosen" : QString());
        });
    }
    row->addStretch();
    row->addWidget(makeSortControl());
    return statuses;
}

QWidget *ToursListPage::makeSortControl() {
    auto *control = new Button({}, {.kind = ButtonKind::outlined,
                                    .icon = AppIcon::sort,
                                    .trailingIcon = AppIcon::chevronDown,
                                    .foreground = AppColors::subtleText,
                                    .minimumHeight = ButtonHeight::row});
    setPlainToolTip(control, "Sort Tours");
    const auto name = [this, control] {
        const auto *order =
            std::ranges::find(orders, scope.read(tourSortOrderProvider), [](auto &each) { return each.first; });
        control->setAccessibleName(QString("Sorted by ") + order->second);
        control->setText(isWide ? order->second : QString());
    };
    scope.watch(tourSortOrderProvider, control, [name](TourSortOrder) { name(); });
    followWidth(control, [this, name](bool wide) {
        isWide = wide;
        name();
    });
    connect(control, &Button::clicked, this, [this, control] {
        auto *menu = new QMenu(control);
        menu->setAttribute(Qt::WA_DeleteOnClose);
        auto *choice = new QActionGroup(menu);
        for (const auto &[order, name] : orders) {
            QAction *entry =
                menu->addAction(name, this, [this, order = order] { scope.write(tourSortOrderProvider, order); });
            entry->setCheckable(true);
            entry->setChecked(scope.read(tourSortOrderProvider) == order);
            choice->addAction(entry);
        }
        openBelow(menu, control, Qt::RightEdge);
    });
    return control;
}

// In place of the list: why there is none.
QWidget *ToursListPage::makeNotice() {
    auto *notice = new QWidget;
    auto *column = columnIn(notice);
    column->setContentsMargins(besideCards, 0, besideCards, 0);
    auto *progress = new Spinner(36);
    auto *absence = new EmptyState;
    column->addWidget(progress, 1, Qt::AlignCenter);
    column->addWidget(absence);
    column->addStretch();
    scope.watch(tourListProvider, notice, [this, progress, absence](const AsyncValue<TourRefs> &tours) {
        const bool isLoading = !tours.hasValue() && !tours.hasError();
        progress->setVisible(isLoading);
        absence->setVisible(!isLoading);
        if (tours.hasError() && !tours.hasValue())
            absence->tell(AppIcon::error, "Error: " + tours.error, "Your tours could not be loaded.", "Try again",
                          [this] { (void)scope.notifier(tourListProvider).loadAgain(); });
        else if (tours.value().isEmpty())
            absence->tell(AppIcon::calendar, "No tours created yet",
                          "Create your first tour to start planning shows, routes, and itineraries.", "Create Tour",
                          [this] { (void)createTour(); });
        else
            absence->tell(AppIcon::search, "No tours match your search",
                          "Try clearing your search query or adjusting your filters.");
    });
    return notice;
}

// ---- what they do ----

Task<> ToursListPage::open(Shared<Tour> tour) {
    if (generationOf(*tour, scope.read(backgroundTourProvider)) != Generation::None) {
        if (co_await setUpTour(this, scope)) leave(); // shows how far it is
        co_return;
    }
    openTour(scope, tour->id);
    leave();
}

Task<> ToursListPage::createTour() {
    if (!scope.read(canCreateTourProvider)) {
        co_await showAlert(this, {"Permission Denied", "You do not have permission to create tours."});
        co_return;
    }
    if (co_await startTour(this, scope)) leave();
}

void ToursListPage::leave() {
    if (auto *page = CustomAppDialog::around(this)) page->dismiss();
}
