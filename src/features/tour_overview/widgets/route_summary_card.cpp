#include "features/tour_overview/widgets/route_summary_card.h"

#include "core/theme/motion.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/settings/providers/fuel_settings_notifier.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/tour_overview/widgets/fuel_price_dialog.h"
#include "features/tours/presentation/tour_controls.h"

namespace {

constexpr int foldedWidth = 50, mostWidth = 320;

} // namespace

RouteSummaryCard::RouteSummaryCard(Scope &scope, const QString &tourId)
    : Card({.radius = Radius::large, .shadows = AppStyles::shadowMedium()}), title(new QWidget), rows(new QWidget) {
    auto *column = columnIn(this);
    column->addWidget(makeHead());
    column->addWidget(rows);
    auto *lines = columnIn(rows, Space::s);
    lines->setContentsMargins(Space::l, 0, Space::l, Space::l);
    for (const auto &[icon, label] :
         {std::pair(AppIcon::route, "Length"), std::pair(AppIcon::fuel, "Fuel Est"),
          std::pair(AppIcon::stadium, "Stops"), std::pair(AppIcon::flag, "Start"), std::pair(AppIcon::place, "End")}) {
        auto *line = new QWidget;
        auto *row = rowIn(line, Space::s);
        auto *name = new TextLabel(QString(label) + ":", {.color = AppColors::subtleText, .size = 13});
        name->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
        values << new TextLabel({}, {.weight = 600, .size = 13, .maxLines = 1});
        row->addWidget(new IconLabel(icon, {.color = AppColors::subtleText, .size = 16}));
        row->addWidget(name);
        row->addWidget(values.last(), 1);
        if (icon == AppIcon::fuel) {
            values.last()->setSizePolicy(QSizePolicy::Maximum, QSizePolicy::Preferred);
            row->addWidget(makeFuelNote(scope, tourId), 1);
        }
        lines->addWidget(line);
    }
    unfolding.setEasingCurve(QEasingCurve::InOutCubic);
    connect(&unfolding, &QVariantAnimation::valueChanged, this,
            [this](const QVariant &width) { setFixedWidth(width.toInt()); });
    fit(true);
}

QWidget *RouteSummaryCard::makeHead() {
    auto *head = new QWidget;
    auto *row = rowIn(head, Space::s);
    row->setContentsMargins(14, Space::m, 14, Space::m);
    row->addWidget(new IconLabel(AppIcon::route, {.color = &AppTheme::selectedTab, .size = 20}));
    row->addWidget(title, 1);
    auto *texts = rowIn(title, Space::s);
    texts->addWidget(new TextLabel("Tour Route", {.role = TextRole::titleSmall, .weight = 700, .maxLines = 1}), 1);
    texts->addWidget(new IconLabel(AppIcon::chevronUp, {.color = AppColors::subtleText, .size = 20}));
    auto *area = new AppTapArea(head, {.borderRadius = Radius::large});
    area->setAccessibleName("Tour Route");
    connect(area, &AppTapArea::clicked, this, [this] {
        folded = !folded;
        fit(false);
        Q_EMIT foldedChanged();
    });
    return area;
}

QWidget *RouteSummaryCard::makeFuelNote(Scope &scope, const QString &tourId) {
    auto *note = new QWidget;
    auto *row = rowIn(note, Space::xs);
    auto *price = new TextLabel({}, {.color = AppColors::subtleText, .size = 11, .maxLines = 1});
    scope.watch(fuelSettingsProvider, price,
                [price](const FuelSettingsState &fuel) { price->setText("(" + fuelPriceNote(fuel) + ")"); });
    ButtonLook look = AppStyles::textButtonNoPadding();
    look.foreground = &AppTheme::textButton;
    look.fontSize = 12;
    auto *change = new Button("Change", look);
    connect(change, &Button::clicked, this, [this, &scope] { (void)askForFuelPrice(this, scope); });
    row->addWidget(price, 1);
    row->addWidget(guarded(scope, tourId, change));
    return note;
}

void RouteSummaryCard::setSummary(const RouteSummary &summary) {
    const QStringList texts{summary.length, summary.fuel, summary.stops, summary.start, summary.end};
    for (qsizetype i = 0; i < texts.size(); ++i) values[i]->setText(texts[i]);
}

void RouteSummaryCard::setWidest(int width) {
    if (widest == std::min(width, mostWidth)) return;
    widest = std::min(width, mostWidth);
    fit(true);
}

void RouteSummaryCard::fit(bool atOnce) {
    title->setVisible(!folded);
    rows->setVisible(!folded);
    unfolding.stop();
    const int wanted = folded ? foldedWidth : widest;
    if (atOnce || motion(250) == 0) return setFixedWidth(wanted);
    unfolding.setStartValue(width());
    unfolding.setEndValue(wanted);
    unfolding.setDuration(motion(250));
    unfolding.start();
}

#include "moc_route_summary_card.cpp"
