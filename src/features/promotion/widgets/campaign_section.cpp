#include "features/promotion/widgets/campaign_section.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "core/widgets/when_shown.h"
#include "features/promotion/providers/local_media.h"
#include "features/promotion/widgets/outlet_actions.h"
#include "features/promotion/widgets/outlet_card.h"
#include "features/promotion/widgets/outlet_list.h"
#include "features/shared/widgets/empty_state.h"
#include "features/shared/widgets/workspace_filters.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/work/widgets/work_strip.h"

CampaignSection::CampaignSection(Scope &scope, const QString &tourOfCampaign)
    : scope(scope),
      tourId(tourOfCampaign),
      lookUp(
          new Button({}, {.kind = ButtonKind::outlined, .icon = AppIcon::mail, .minimumHeight = ButtonHeight::main})),
      filters(new WorkspaceFilters("Search media…")),
      absence(new EmptyState),
      noMatch(new TextLabel("No media outlets match your search or filter.",
                            {.color = AppColors::subtleText, .alignment = Qt::AlignCenter})),
      list(new OutletList({.makeRow = [this](const Shared<MediaOutlet> &outlet) {
          return new OutletCard(this->scope, tourId, keyOf(*outlet));
      }})) {
    absence->tell(AppIcon::news, "No Media Outlets in Campaign Yet",
                  "Use the \"Find Local Media Outlets\" tool above to discover press, radio, and blogs for your tour "
                  "stops.");
    noMatch->setContentsMargins(Space::xl, Space::xl, Space::xl, Space::xl);
    auto *column = columnIn(this, Space::l);
    column->addLayout(makeHeading());
    column->addWidget(new WorkStrip(scope, mediaContactWorkProvider(tourId)));
    for (QWidget *each : QWidgetList{filters, absence, noMatch, list, lookUp}) {
        column->addWidget(each);
        each->hide();
    }
    connect(lookUp, &Button::clicked, this,
            [this] { (void)this->scope.notifier(localMediaProvider(tourId)).fetchEmailsForAllOutlets(); });
    connect(filters, &SearchBar::searchChanged, this, [this](const QString &text) {
        sought = text;
        showOutlets();
    });
    connect(filters, &SearchBar::filterChosen, this, [this](const QString &key) {
        filter = key;
        showOutlets();
    });

    const auto follow = whenShown(this, [this] {
        if (const auto now = this->scope.read(tourProvider(tourId)).value()) showTour(now);
    });
    scope.watch(tourProvider(tourId), this, [follow](const auto &) { follow(); });
    scope.watch(mediaContactWorkProvider(tourId), this, [this](const auto &) { arrange(); });
    scope.watch(tourRightsProvider(tourId), this, [this](const auto &) { arrange(); });
}

QLayout *CampaignSection::makeHeading() {
    mailAll = new Button("Email All",
                         {.kind = ButtonKind::outlined, .icon = AppIcon::mail, .minimumHeight = ButtonHeight::bar});
    connect(mailAll, &Button::clicked, this,
            [this] { (void)mailAll->busyWhile(emailAllOutlets(scope, window(), tourId)); });
    auto *texts = new QVBoxLayout;
    texts->setSpacing(Space::xs);
    texts->addWidget(new TextLabel("Campaign Media Outlets", {.role = TextRole::titleLarge}));
    texts->addWidget(
        new TextLabel("Saved media outlets to pitch for this tour campaign.", {.color = AppColors::subtleText}));
    auto *row = new QHBoxLayout;
    row->setSpacing(Space::m);
    row->addLayout(texts, 1);
    row->addWidget(mailAll, 0, Qt::AlignVCenter);
    return row;
}

void CampaignSection::showTour(Shared<Tour> now) {
    if (tour && tour->savedMedia == now->savedMedia && tour->savedVenues == now->savedVenues) return;
    tour = std::move(now);
    figures = figuresOf(campaignOf(*tour));
    showOutlets();
}

void CampaignSection::showOutlets() {
    filters->setFilters({{"all", "All", figures.outlets},
                         {CampaignFilter::toContact, "To contact", figures.toContact()},
                         {CampaignFilter::contacted, "Contacted", figures.contacted}},
                        filter);
    const auto groups = campaignGroups(*tour, filter, sought);
    isEmpty = groups.isEmpty();
    list->setGroups(groups);
    arrange();
}

void CampaignSection::arrange() {
    const TourRights rights = scope.read(tourRightsProvider(tourId));
    const WorkProgress work = scope.read(mediaContactWorkProvider(tourId));
    mailAll->setVisible(rights.views.editsTemplates && !rights.isReadOnly && figures.ready > 0);
    if (!tour) return;
    filters->setVisible(figures.outlets > 0);
    absence->setVisible(figures.outlets == 0);
    noMatch->setVisible(figures.outlets > 0 && isEmpty);
    list->setVisible(!isEmpty);
    lookUp->setText(work.isRunning ? work.text
                                   : QString("Fetch Emails for Outlets (%1 missing)").arg(figures.withoutEmail()));
    lookUp->setBusy(work.isRunning);
    lookUp->setVisible(!isEmpty && figures.withoutEmail() > 0);
    lookUp->setEnabled(!rights.isReadOnly);
}
