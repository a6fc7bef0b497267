#include "features/promotion/providers/release_draft.h"

#include "features/auth/providers/auth_state_notifier.h"

ReleaseDraftNotifier::ReleaseDraftNotifier(Ref &ref, const QString &) : Notifier(ref, {}) {
    ref.watch(signedInUserIdProvider); // another user begins with nothing
}
