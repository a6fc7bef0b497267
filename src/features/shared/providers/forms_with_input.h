#pragma once
// Forms that keep what the user has typed and not saved, also while something else is shown. The application asks
// before it closes on one.
//     noteInput(scope, "invoice/" + tourId, state().isTyped);
#include "core/state/scope.h"

#include <QSet>

inline constexpr StateProvider<QSet<QString>> formsWithInputProvider; // their names

inline void noteInput(Scope &scope, const QString &form, bool holdsInput) {
    QSet<QString> forms = scope.read(formsWithInputProvider);
    if (holdsInput)
        forms.insert(form);
    else
        forms.remove(form);
    scope.write(formsWithInputProvider, forms);
}
