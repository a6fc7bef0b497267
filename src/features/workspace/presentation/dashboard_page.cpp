#include "features/workspace/presentation/dashboard_page.h"

#include "core/widgets/button.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/pill.h"
#include "core/widgets/text_label.h"
#include "features/navigation/presentation/open_page.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tour_setup/presentation/tour_setup.h"
#include "features/workspace/presentation/dashboard_banner.h"
#include "features/workspace/presentation/dashboard_icons.h"
#include "features/workspace/presentation/tab_icons.h"
#include "features/workspace/providers/dashboard_provider.h"

#include <QBoxLayout>

static constexpr int heightOfCard = 130;

// Cards below their title and number. Where there are none, or not yet, their place stays.
class DashboardSection : public QWidget {
public:
    DashboardSection(AppIcon icon, const QString &title, QWidget *cards, QWidget *link = nullptr)
        : title(title),
          count(new Pill),
          place(new Card),
          none(new TextLabel({}, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter})),
          cards(cards) {
        (new QVBoxLayout(place))->addWidget(none);
        place->setMinimumHeight(scaled(heightOfCard));
        auto *column = new QVBoxLayout(this);
        column->setSpacing(Space::l);
        auto *head = new QHBoxLayout;
        head->setSpacing(Space::s);
        head->addWidget(new IconLabel(icon, {.color = &AppTheme::primary, .size = 20}));
        head->addWidget(new TextLabel(title, {.role = TextRole::titleMedium, .weight = 700, .maxLines = 1}));
        head->addWidget(count);
        head->addStretch(1);
        if (link) head->addWidget(link);
        column->addLayout(head);
        column->addWidget(place);
        column->addWidget(cards);
    }
    void show(qsizetype shown, std::optional<int> number) {
        count->setText(number ? QString::number(*number) : "–");
        none->setText(number ? "No " + title.toLower() + " yet." : "Some tours are not loaded yet.");
        place->setVisible(shown == 0);
        cards->setVisible(shown > 0);
    }

private:
    const QString title;
    Pill *const count;
    Card *const place;
    TextLabel *const none;
    QWidget *const cards;
};

static CardGrid<PaperCard, DashboardPaper> *makePapers(Scope &scope) {
    return new CardGrid<PaperCard, DashboardPaper>(
        [&scope](const DashboardPaper &paper) { openTour(scope, paper.tourId, paper.tab); });
}

DashboardPage::DashboardPage(Scope &scope, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      banner(new DashboardBanner),
      tours(new CardGrid<TourCard, DashboardTour>([this](const DashboardTour &tour) { open(tour); })),
      contracts(makePapers(scope)),
      invoices(makePapers(scope)),
      all(makeLink()),
      upcomingTours(new DashboardSection(DashboardIcon::tours, "Upcoming Tours", tours, all)),
      upcomingContracts(new DashboardSection(iconOf(TourTab::Contracts), "Upcoming Contracts", contracts)),
      upcomingInvoices(new DashboardSection(iconOf(TourTab::Invoices), "Upcoming Invoices", invoices)) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::xxl);
    for (QWidget *part : QWidgetList{banner, upcomingTours, upcomingContracts, upcomingInvoices})
        column->addWidget(part);
    column->addStretch();
    scope.watch(dashboardProvider, this, [this](const Dashboard &dashboard) { show(dashboard); });
}

QWidget *DashboardPage::makeLink() {
    ButtonLook look = AppStyles::textButtonNoPadding();
    look.foreground = &AppTheme::textButton; // the primary colour is too faint on a light page
    auto *link = new Button("View All", look);
    connect(link, &Button::clicked, this, [this] {
        (void)openPage(this, AppPage::ToursList, {.scope = scope, .status = TourStatusFilter::Upcoming});
    });
    return link;
}

void DashboardPage::show(const Dashboard &dashboard) {
    banner->show(dashboard.greeting, dashboard.figures);
    tours->show(dashboard.upcoming);
    upcomingTours->show(dashboard.upcoming.size(), dashboard.figures.upcoming);
    contracts->show(dashboard.contracts.latest);
    upcomingContracts->show(dashboard.contracts.latest.size(), dashboard.contracts.count);
    invoices->show(dashboard.invoices.latest);
    upcomingInvoices->show(dashboard.invoices.latest.size(), dashboard.invoices.count);
    invoices->followInTabOrder(contracts->followInTabOrder(tours->followInTabOrder(all)));
}

void DashboardPage::open(const DashboardTour &tour) {
    if (tour.isGenerated) return (void)setUpTour(this, scope); // shows how far it is
    openTour(scope, tour.id);
}
