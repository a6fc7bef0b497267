#pragma once
// The signed-in user's own contract templates. Whatever changes them does it here, one change after the other:
//
//     (void)tellFailure(this, templates.edit([id](auto templates) { return withoutContractTemplate(templates, id); }));
#include "core/async/task.h"
#include "core/state/async_value.h"
#include "core/state/scope.h"
#include "features/contracts/domain/custom_templates.h"

class CustomTemplateStore;

class CustomTemplatesNotifier : public Notifier<AsyncValue<CustomTemplates>> {
public:
    using Change = std::function<CustomTemplates(CustomTemplates latest)>;
    explicit CustomTemplatesNotifier(Ref &ref);
    void started() override;

    Task<> edit(Change change); // shown at once; fails when it can't be stored

private:
    Task<> load();

    const std::shared_ptr<CustomTemplateStore> store;
    const QString userId;
    std::optional<Task<>> loading;
    bool isStored = true;
};

inline constexpr NotifierProvider<CustomTemplatesNotifier> customTemplatesProvider;
