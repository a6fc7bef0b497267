#include "features/tours/presentation/tour_controls.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/read_only_guard.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_rights_provider.h"

#include <QPointer>

QWidget *guarded(Scope &scope, const QString &tourId, QWidget *control) {
    auto *guard = new ReadOnlyGuard(control);
    scope.watch(tourRightsProvider(tourId), guard,
                [guard](const TourRights &rights) { guard->setReadOnly(rights.isReadOnly); });
    return guard;
}

QWidget *forEditors(Scope &scope, const QString &tourId, QWidget *control) {
    QWidget *guard = guarded(scope, tourId, control);
    scope.watch(tourRightsProvider(tourId), control,
                [control](const TourRights &rights) { control->setVisible(!rights.isReadOnly); });
    return guard;
}

QWidget *permitted(Scope &scope, const QString &tourId, bool ViewRights::*right, QWidget *page,
                   const QString &refusal) {
    auto *place = new QWidget;
    auto *text = new TextLabel(refusal, {.color = &AppTheme::hint, .alignment = Qt::AlignCenter});
    text->setContentsMargins(Space::xxl, Space::xxl, Space::xxl, Space::xxl);
    auto *column = columnIn(place);
    column->addWidget(page);
    column->addWidget(text);
    scope.watch(tourRightsProvider(tourId), place, [page, text, right](const TourRights &rights) {
        page->setVisible(rights.views.*right);
        text->setVisible(!(rights.views.*right));
    });
    return place;
}

QWidget *forThoseWhoSeeItinerary(Scope &scope, const QString &tourId, QWidget *page) {
    return permitted(scope, tourId, &ViewRights::seesItinerary, page,
                     "You do not have permission to view or manage the tour itinerary.");
}

QWidget *emptyHint(Scope &scope, const QString &tourId, const QString &absence, const QString &advice) {
    auto *hint = new TextLabel({}, {.color = AppColors::subtleText, .alignment = Qt::AlignCenter});
    scope.watch(tourRightsProvider(tourId), hint, [hint, absence, advice](const TourRights &rights) {
        hint->setText(rights.isReadOnly ? absence : absence + " " + advice);
    });
    return hint;
}

bool tellIfReadOnly(Scope &scope, const QString &tourId, const QWidget *screen) {
    if (!scope.read(tourRightsProvider(tourId)).isReadOnly) return false;
    showSnackBar({.text = "You may only look at this tour now. Its owner can allow you to change it.",
                  .background = &AppTheme::error,
                  .context = screen});
    return true;
}

Task<bool> tellProblem(const QWidget *screen, Task<TourOutcome> change) {
    const QPointer<const QWidget> context = screen;
    const TourOutcome outcome = co_await change;
    if (!outcome.problem.isEmpty()) // a second click on what is being done has none
        showSnackBar({.text = outcome.problem, .background = &AppTheme::error, .context = context});
    co_return bool(outcome);
}
