#include "features/work/providers/unsaved_work.h"

#include "core/platform/local_boxes.h"
#include "features/auth/providers/auth_state_notifier.h"

UnsavedWork::UnsavedWork(Ref &ref)
    : Notifier(ref, {}),
      store(ref.read(localBoxesProvider)->open("unsaved_work")),
      userId(ref.watch(signedInUserIdProvider)) {}

void UnsavedWork::keep(const QString &form, const Json &content) {
    if (userId.isEmpty() || content == contentOf(form)) return;
    const QString key = userId + '/' + form;
    (void)(content.isNull() ? store->remove(key) : store->set(key, content));
    change([&](State &written) { content.isNull() ? void(written.remove(form)) : void(written.insert(form)); });
}

Json UnsavedWork::contentOf(const QString &form) const { return store->value(userId + '/' + form); }
