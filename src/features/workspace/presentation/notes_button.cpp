#include "features/workspace/presentation/notes_button.h"

#include "core/widgets/follow_width.h"
#include "features/tours/presentation/tour_notes_dialog.h"
#include "features/workspace/presentation/bottom_tab_bar.h"
#include "features/workspace/providers/notes_button_provider.h"

NotesButton::NotesButton(Scope &scope, QWidget *pages) : FloatingButton(AppIcon::notes, "Notes and reminders", pages) {
    connect(this, &Button::clicked, this,
            [this, &scope] { (void)TourNotesDialog::show(scope, this, scope.read(tourOfNotesButtonProvider)); });
    scope.watch(tourOfNotesButtonProvider, this, [this](const QString &tourId) { setShown(!tourId.isEmpty()); });
    followWidth(this, [this](bool wide) { wide ? setDistance(24) : setDistance(16, BottomTabBar::heightOfTabs()); });
}
