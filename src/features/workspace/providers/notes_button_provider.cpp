#include "features/workspace/providers/notes_button_provider.h"

#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/providers/tour_list_notifier.h"

QString tourOfNotesButton(Ref &ref) {
    const auto tour = ref.watch(selectedTourProvider);
    if (!tour || ref.watch(settingsScreenVisibleProvider) || ref.watch(defaultTemplatesScreenVisibleProvider))
        return {};
    return ref.watch(selectedTabProvider(tour->id)) == TourTab::Plan ? tour->id : QString();
}
