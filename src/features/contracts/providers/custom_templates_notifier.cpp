#include "features/contracts/providers/custom_templates_notifier.h"

#include "core/platform/folders.h"
#include "core/platform/preferences.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/contracts/data/custom_template_store.h"

namespace {

std::shared_ptr<CustomTemplateStore> makeStore(Ref &ref) {
    return std::make_shared<CustomTemplateStore>(ref.read(preferencesProvider),
                                                 ref.read(foldersProvider).documents + "/velquarin_contracts");
}
constexpr Service<CustomTemplateStore> storeProvider{&makeStore};

} // namespace

CustomTemplatesNotifier::CustomTemplatesNotifier(Ref &ref)
    : Notifier(ref, {}), store(ref.read(storeProvider)), userId(ref.watch(signedInUserIdProvider)) {}

void CustomTemplatesNotifier::started() { loading = load(); }

Task<> CustomTemplatesNotifier::load() {
    setState(State::loaded(userId.isEmpty() ? CustomTemplates() : co_await store->load(userId)));
}

Task<> CustomTemplatesNotifier::edit(Change change) {
    co_await *loading;
    const CustomTemplates now = state().value(), next = change(now);
    if (userId.isEmpty() || (next == now && isStored)) co_return;
    setState(State::loaded(next));
    isStored = false; // when the disk refuses it, the user tries again
    co_await store->save(userId, next);
    isStored = true;
}
