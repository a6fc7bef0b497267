#include "features/tours/presentation/delete_tour.h"

#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_list_notifier.h"

Task<> deleteTour(QWidget *context, Scope &scope, Shared<Tour> tour) {
    const QString question = "Are you sure you want to permanently delete the tour \"" + tour->name +
                             "\"? This action cannot be undone and all associated data will be lost.";
    if (!co_await showConfirmationDialog(context, "Delete Tour?", question, "Delete Tour",
                                         {.isDestructive = true, .requireHold = true}))
        co_return;
    if (tellIfReadOnly(scope, tour->id, nullptr)) co_return;
    if (!co_await scope.notifier(tourListProvider).deleteTour(tour->id))
        showSnackBar({.text = "Failed to delete tour because it is locked by another process or being synced.",
                      .background = &AppTheme::error});
}
