#include "features/promotion/providers/release_draft.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/work/providers/unsaved_work.h"

ReleaseDraft ReleaseDraft::fromMap(const Json &map) {
    return {.order = {.isForShow = map[u"isForShow"].toBool(),
                      .show = map[u"show"].toString(),
                      .guidance = map[u"guidance"].toString()},
            .isOpen = true};
}

JsonObject ReleaseDraft::toMap() const {
    return {{"isForShow", order.isForShow}, {"show", order.show}, {"guidance", order.guidance}};
}

ReleaseDraftNotifier::ReleaseDraftNotifier(Ref &ref, const QString &tourId)
    : Notifier(ref, {}), form("press release/" + tourId) {
    ref.watch(signedInUserIdProvider);
    setState(ref.notifier(unsavedWorkProvider).find<ReleaseDraft>(form).value_or(ReleaseDraft()));
}

void ReleaseDraftNotifier::edit(const std::function<void(ReleaseDraft &)> &edit) {
    change(edit);
    const bool isUnsaved = state().isOpen && !state().order.guidance.trimmed().isEmpty();
    if (mounted()) scope.notifier(unsavedWorkProvider).keep(form, isUnsaved ? Json(state().toMap()) : Json());
}
