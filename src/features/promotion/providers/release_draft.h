#pragma once
// What the user has chosen and typed for a tour's next press release. It stays whatever is shown meanwhile.
//     scope.notifier(releaseDraftProvider(tourId)).edit([text](ReleaseDraft &draft) { draft.order.guidance = text; });
#include "core/state/scope.h"
#include "core/values/json.h"
#include "features/promotion/domain/release_order.h"

struct ReleaseDraft {
    ReleaseOrder order;
    bool isOpen = false; // its form
    static ReleaseDraft fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const ReleaseDraft &) const = default;
};

class ReleaseDraftNotifier : public Notifier<ReleaseDraft> {
public:
    ReleaseDraftNotifier(Ref &ref, const QString &tourId);
    void edit(const std::function<void(ReleaseDraft &)> &edit);

private:
    const QString form; // as UnsavedWork knows it
};

inline constexpr NotifierFamily<ReleaseDraftNotifier> releaseDraftProvider; // by tour id
