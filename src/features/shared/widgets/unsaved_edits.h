#pragma once
// What is being edited on a page and saved only by its button. When the page is closed before that, in whatever way, a
// message offers to go on; the application asks before it closes.
//     new UnsavedEdits(scope, this, defaultTemplatesScreenVisibleProvider,
//                      {.text = "Your templates have not been saved.", .resume = [this] { return resumeWith(draft); }});
#include "core/state/scope.h"

#include <QObject>

#include <functional>

class QWidget;

struct UnsavedEditsSpec {
    QString text;
    std::function<std::function<void()>()> resume; // opens the page with them again; none when nothing is unsaved
};

class UnsavedEdits : public QObject {
public:
    UnsavedEdits(Scope &scope, QWidget *page, const StateProvider<bool> &isOpen, UnsavedEditsSpec spec);
    static bool areIn(const QWidget *window);

private:
    const UnsavedEditsSpec spec;
};
