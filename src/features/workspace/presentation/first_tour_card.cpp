#include "features/workspace/presentation/first_tour_card.h"

#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/workspace/presentation/dashboard_icons.h"

#include <QBoxLayout>

namespace {

constexpr int widest = 560, inside = 40, circle = 80, tile = 40;

struct Feature {
    AppIcon icon;
    const char *title, *description;
};
constexpr Feature features[] = {
    {DashboardIcon::venues, "Plan Routes", "Map venues across cities and countries"},
    {DashboardIcon::shows, "Manage Shows", "Track every show day with full advance sheets"},
    {AppIcon::contract, "Contracts & Invoices", "Generate and send professional documents"},
};

QColor tint() { return withOpacity(AppTheme::current().primary, 0.12); }

Card *makeTile(AppIcon icon, int side, int iconSide, int radius) {
    auto *box = new Card({.background = tint, .border = {}, .radius = radius});
    box->setFixedSize(scaled(side), scaled(side));
    (new QVBoxLayout(box))
        ->addWidget(new IconLabel(icon, {.color = &AppTheme::selectedTab, .size = iconSide}), 0, Qt::AlignCenter);
    return box;
}

QLayout *makeRow(const Feature &feature) {
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addWidget(makeTile(feature.icon, tile, 20, Radius::control));
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(new TextLabel(feature.title, {.role = TextRole::titleSmall}));
    texts->addWidget(new TextLabel(feature.description, {.color = AppTheme::getSubtleColor, .size = 12}));
    row->addLayout(texts, 1);
    return row;
}

} // namespace

FirstTourCard::FirstTourCard(std::function<void()> createTour, QWidget *parent)
    : Card({.radius = 20, .shadows = AppStyles::shadowMedium()}, parent) {
    setMaximumWidth(widest);
    auto *column = new QVBoxLayout(this);
    column->setContentsMargins(inside, inside, inside, inside);
    column->addWidget(makeTile(DashboardIcon::tours, circle, 36, circle / 2), 0, Qt::AlignHCenter);
    column->addSpacing(Space::xl);
    column->addWidget(new TextLabel("Welcome to Velquarin",
                                    {.role = TextRole::headlineSmall, .weight = 700, .alignment = Qt::AlignCenter}));
    column->addSpacing(Space::m);
    column->addWidget(
        new TextLabel("Streamline routing, discover verified venues, advance show details, and manage "
                      "contracts and invoices from one unified hub.",
                      {.color = AppTheme::getSubtleColor, .lineHeight = 1.55, .alignment = Qt::AlignCenter}));
    column->addSpacing(Space::xl);
    for (const Feature &feature : features) {
        column->addLayout(makeRow(feature));
        column->addSpacing(10);
    }
    column->addSpacing(Space::l);
    auto *begin = new Button("Launch Tour Setup Wizard", {.icon = AppIcon::generate, .minimumHeight = 50});
    connect(begin, &Button::clicked, this, createTour);
    column->addWidget(begin);
}
