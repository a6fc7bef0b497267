#pragma once
// A page whose edits are saved only by its button. Who leaves it before, in whatever way, is told, and may go on.
#include "core/state/scope.h"

class QWidget;

struct UnsavedPage {
    QString form; // as UnsavedWork knows it
    QString whenLeft;
    std::function<void()> open;
};
void offerToGoOn(Scope &scope, QWidget *page, const StateProvider<bool> &isOpen, UnsavedPage unsaved);
