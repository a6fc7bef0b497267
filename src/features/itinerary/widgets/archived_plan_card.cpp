#include "features/itinerary/widgets/archived_plan_card.h"

#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QBoxLayout>

ArchivedPlanCard::ArchivedPlanCard(const TourPlan &plan, const DateFormat &format, std::function<void()> use,
                                   QWidget *parent)
    : Card({.radius = Radius::large}, parent),
      pdf(new IconButton(AppIcon::pdf, "Itineraries can't be downloaded as PDF yet")) {
    const QString title = plan.itinerary.isEmpty() ? "Archived Plan (No Date)"
                                                   : "Archived Plan (" + format(plan.itinerary.first()->date) + ")";
    auto *content = new QWidget;
    auto *texts = new QVBoxLayout(content);
    texts->setContentsMargins(Space::l, Space::m, Space::s, Space::m);
    texts->setSpacing(Space::xs);
    texts->addWidget(new TextLabel(title, {.role = TextRole::titleSmall}));
    if (!plan.rationale.isEmpty())
        texts->addWidget(new TextLabel(plan.rationale, {.color = AppColors::subtleText, .maxLines = 2}));
    area = new AppTapArea(content, {.borderRadius = Radius::large});
    area->setAccessibleName("Use " + title);
    setPlainToolTip(area, "Use this itinerary again");
    connect(area, &AppTapArea::clicked, this, std::move(use));

    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, Space::s, 0);
    row->addWidget(area, 1);
    row->addWidget(pdf, 0, Qt::AlignVCenter);
    pdf->setEnabled(false);
}

void ArchivedPlanCard::setReadOnly(bool on) { area->setEnabled(!on); }

void ArchivedPlanCard::setDownload(std::function<void()> download) {
    nameControl(pdf, "Download PDF");
    pdf->setEnabled(true);
    connect(pdf, &Button::clicked, this, std::move(download));
}
