#include "features/shared/widgets/unsaved_edits.h"

#include "features/shared/widgets/toasts.h"

#include <QWidget>

UnsavedEdits::UnsavedEdits(Scope &scope, QWidget *page, const StateProvider<bool> &isOpen, UnsavedEditsSpec given)
    : QObject(page), spec(std::move(given)) {
    scope.listen(isOpen, this, [this, page](bool, bool isOpen) {
        const auto resume = isOpen ? nullptr : spec.resume();
        if (resume)
            showSnackBar({.text = spec.text,
                          .duration = std::chrono::seconds(8),
                          .action = "Continue Editing",
                          .onAction = resume,
                          .context = page->window()});
    });
}

bool UnsavedEdits::areIn(const QWidget *window) {
    return std::ranges::any_of(window->findChildren<QObject *>(), [](const QObject *each) {
        const auto *edits = dynamic_cast<const UnsavedEdits *>(each);
        return edits && edits->spec.resume();
    });
}
