#include "features/settings/presentation/unsaved_page.h"

#include "features/shared/widgets/toasts.h"
#include "features/work/providers/unsaved_work.h"
#include "features/work/widgets/kept_input.h"

#include <QWidget>

using namespace std::chrono_literals;

void offerToGoOn(Scope &scope, QWidget *page, const StateProvider<bool> &isOpen, UnsavedPage unsaved) {
    scope.listen(isOpen, page, [&scope, page, unsaved = std::move(unsaved)](bool, bool isOpen) {
        if (isOpen) return;
        hideSnackBars(page, unsavedWorkTopic); // what they offer was for this page
        if (!scope.read(unsavedWorkProvider).contains(unsaved.form)) return;
        showSnackBar({.text = unsaved.whenLeft,
                      .duration = 8s,
                      .topic = unsavedWorkTopic,
                      .action = "Continue Editing",
                      .onAction = unsaved.open,
                      .context = page->window()});
    });
}
