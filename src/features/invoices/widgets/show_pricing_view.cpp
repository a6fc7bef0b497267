#include "features/invoices/widgets/show_pricing_view.h"

#include "core/utils/date_format.h"
#include "core/utils/text_direction.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/lazy_rows.h"
#include "core/widgets/text_label.h"
#include "features/invoices/widgets/pricing_row.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/number_field.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"

#include <QApplication>

namespace {

constexpr int usualRow = 130;

QWidget *makeAbsence() {
    auto *card = new Card({.radius = Radius::large});
    auto *column = columnIn(card);
    column->setContentsMargins(Space::xl, Space::xxl, Space::xl, Space::xxl);
    column->addWidget(new TextLabel("No active tour plan found in the Plan tab.",
                                    {.color = AppColors::subtleText, .alignment = Qt::AlignCenter}));
    return card;
}

} // namespace

ShowPricingView::ShowPricingView(Scope &scope, QString tour)
    : scope(scope),
      tourId(std::move(tour)),
      absence(makeAbsence()),
      master(forEditors(scope, tourId, makeMaster())),
      rows(new LazyRows([this](int place) { return makeRow(place); }, [](int) { return scaled(usualRow); }, Space::m)) {
    rows->letGo([](const QWidget &row) { return !static_cast<const PricingRow &>(row).holdsUnreadNumber(); });
    auto *column = columnIn(this, Space::l);
    for (QWidget *each : QWidgetList{absence, master, rows}) column->addWidget(each);
    scope.watch(tourProvider(tourId), this, [this](const AsyncValue<Shared<Tour>> &tour) {
        if (tour.hasValue()) showTour(**tour.data);
    });
}

QWidget *ShowPricingView::makeMaster() {
    auto *amount = makeAmount(), *tax = makeTaxRate();
    auto *type = makeTaxType({}, 12);
    auto *apply = new Button("Apply to All", {.kind = ButtonKind::filled, .minimumHeight = 44});
    connect(apply, &Button::clicked, this, [=, this] {
        apply->setFocus(); // what is being typed for one show is stored before
        if (!amount->check() || !tax->check()) return;
        (void)apply->busyWhile(applyToAll(
            {.price = amount->number(), .taxes = tax->number(), .isTaxInclusive = type->value().value_or(false)}));
    });
    auto *sums = new QWidget, *rest = new QWidget;
    auto *inSums = rowIn(sums, Space::m), *inRest = rowIn(rest, Space::m);
    inRest->setContentsMargins(0, scaled(Space::s), 0, 0); // as a field under its label
    inSums->addWidget(amount, 2, Qt::AlignTop);
    inSums->addWidget(tax, 1, Qt::AlignTop);
    inRest->addWidget(type, 1);
    inRest->addWidget(apply);

    auto *card = new Card({.radius = Radius::large});
    auto *column = columnIn(card, Space::s);
    column->setContentsMargins(Space::l, Space::m, Space::l, Space::l);
    column->addWidget(new TextLabel("Master Pricing", {.role = TextRole::titleMedium, .weight = 700}));
    column->addWidget(
        new ResponsiveFormFields({sums, rest}, {.minFieldWidth = 240, .spacing = Space::m, .runSpacing = Space::s}));
    return card;
}

QWidget *ShowPricingView::makeRow(int place) {
    auto *row = new PricingRow(scope, tourId, shows[place], [this](const ShowPrice &price) {
        copied = price;
        offerPaste();
    });
    row->offerPaste(copied);
    return row;
}

// Somebody else did that, and what was typed for the show went with it.
void ShowPricingView::tellOfRemoval(const Tour &tour) {
    for (int place = 0; place < rows->count(); ++place) {
        const QWidget *row = rows->row(place);
        const PricedShow &show = shows[place];
        if (!row || !row->isAncestorOf(QApplication::focusWidget()) || dayOf(tour, show)) continue;
        const QString where = show.venueName.isEmpty() ? QString() : " at " + inLine(show.venueName);
        showSnackBar({.text = "The show" + where + " on " + DateFormat("MMM d")(DateTime(show.date)) +
                              " is no longer in the plan, and its price went with it.",
                      .context = this});
    }
}

void ShowPricingView::showTour(const Tour &tour) {
    tellOfRemoval(tour);
    const bool hasPlan = !tour.tourPlans.isEmpty();
    absence->setVisible(!hasPlan);
    master->setVisible(hasPlan);
    shows = pricedShows(tour);
    QList<qint64> shown;
    for (const PricedShow &show : std::as_const(shows)) {
        if (!keys.contains(show)) keys.insert(show, keys.size());
        shown << keys[show];
    }
    rows->setKeys(shown);
}

void ShowPricingView::offerPaste() {
    for (int place = 0; place < rows->count(); ++place)
        if (auto *row = static_cast<PricingRow *>(rows->row(place))) row->offerPaste(copied);
}

Task<> ShowPricingView::applyToAll(ShowPrice price) {
    const QPointer<QWidget> screen = this;
    auto &tour = scope.notifier(tourProvider(tourId));
    const auto former = scope.read(tourProvider(tourId)).value();
    if (!former) co_return;
    const ShowPrices before = pricesOf(*former);
    const TourNotifier::Change apply = [price](Tour tour) { return withPriceOfAllShows(std::move(tour), price); };
    const ShowPrices after = pricesOf(apply(*former));
    if (!co_await tellProblem(screen, tour.change(apply))) co_return;
    if (before == after) co_return showSnackBar({.text = "All shows have this price already.", .context = screen});
    showSnackBar({.text = "The price was applied to all shows.",
                  .action = "Undo",
                  .onAction =
                      [&scope = scope, id = tourId, before, after] {
                          (void)tellProblem(nullptr,
                                            scope.notifier(tourProvider(id)).change([before, after](Tour tour) {
                                                return withPricesBack(std::move(tour), before, after);
                                            }));
                      },
                  .context = screen});
}
