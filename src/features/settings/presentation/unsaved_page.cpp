#include "features/settings/presentation/unsaved_page.h"

#include "features/shared/widgets/toasts.h"
#include "features/work/providers/unsaved_work.h"

#include <QTimer>
#include <QWidget>

using namespace std::chrono_literals;

void offerToGoOn(Scope &scope, QWidget *page, const StateProvider<bool> &isOpen, UnsavedPage unsaved) {
    scope.listen(isOpen, page, [&scope, page, unsaved = std::move(unsaved)](bool, bool isOpen) {
        if (isOpen || !scope.read(unsavedWorkProvider).contains(unsaved.form)) return;
        showSnackBar({.text = unsaved.whenLeft,
                      .duration = 8s,
                      .action = "Continue Editing",
                      .onAction = unsaved.open,
                      .context = page->window()});
    });
}

void offerToDiscard(QWidget *page, std::function<void()> discard) {
    const auto offer = [page = QPointer(page), discard = std::move(discard)] {
        showSnackBar({.text = "These are your changes from before. They are not saved yet.",
                      .duration = 8s,
                      .action = "Discard Changes",
                      .onAction =
                          [page, discard] {
                              if (page) discard();
                          },
                      .context = page});
    };
    QTimer::singleShot(0, page, offer); // when it stands in the window, so that it doesn't cover the message
}
