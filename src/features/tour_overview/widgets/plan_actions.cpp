#include "features/tour_overview/widgets/plan_actions.h"

#include "core/providers/pdf_service_provider.h"
#include "core/services/pdf_service.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/providers/tour_notifier.h"

PlanActions::PlanActions(Scope &scope, const QString &tourId)
    : scope(scope),
      tourId(tourId),
      share(new IconButton(AppIcon::share, "Share Tour Plan")),
      save(new IconButton(AppIcon::download, "Download Tour Plan")),
      print(new IconButton(AppIcon::print, "Print Tour Plan")),
      picture(scope) {
    auto *row = rowIn(this, Space::xs);
    for (const auto &[button, way] :
         {std::pair(share, Way::Share), std::pair(save, Way::Save), std::pair(print, Way::Print)}) {
        row->addWidget(button);
        connect(button, &Button::clicked, this, [this, way = way] { (void)handOut(way); });
    }
}

void PlanActions::setBusyWith(std::optional<Way> way) {
    share->setBusy(way == Way::Share);
    save->setBusy(way && way != Way::Share);
    for (Button *each : {share, save, print}) // the one that was pressed keeps the focus
        each->setEnabled(!way || each->isBusy() || each->hasFocus());
}

Task<> PlanActions::handOut(Way way) {
    if (share->isBusy() || save->isBusy()) co_return;
    setBusyWith(way);
    co_await begin(way).finish();
    setBusyWith({});
}

Task<> PlanActions::begin(Way way) {
    const QByteArray map = co_await picture.take(tourId);
    const Shared<Tour> tour = scope.read(tourProvider(tourId)).value();
    const auto plan = tour ? currentPlan(tour->tourPlans) : nullptr;
    const auto pdf = scope.read(pdfServiceProvider);
    if (!plan)
        showSnackBar({.text = "No tour plan available to print", .context = this});
    else if (way == Way::Share)
        co_await tellFailure(this, pdf->generateAndShareTourPlan(tour, plan, map), "Error sharing: ");
    else if (way == Way::Save)
        co_await tellFailure(this, pdf->generateAndSaveTourPlan(tour, plan, map), "Error saving: ");
    else
        co_await tellFailure(this, pdf->printTourPlan(tour, plan, map), "Error printing: ");
}
