#include "features/settings/application/role_reset_notifier.h"

#include "core/log/debug_print.h"
#include "features/settings/application/default_templates.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/providers/template_saving_provider.h"

Task<> RoleResetNotifier::resetTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(false, isArtist); });
}

Task<> RoleResetNotifier::freezeTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(true, isArtist); });
}

Task<> RoleResetNotifier::run(bool isFreeze, bool isArtist) {
    setState({.updatedCount = state().updatedCount, .wasFreeze = isFreeze});
    const auto loading = during([](RoleResetState &state, bool isOn) { state.isLoading = isOn; });
    const auto older = isFreeze ? OlderTemplates::Kept : OlderTemplates::Replaced;
    scope.write(globalTemplateSavingProvider, true);
    const auto writing =
        scope.read(defaultTemplatesProvider)->write(emailTemplates(isArtist, scope.read(settingsProvider).data), older);
    co_await writing.finish();
    scope.write(globalTemplateSavingProvider, false);
    try {
        const TemplateWriting written = co_await writing;
        if (!written.failed.isEmpty())
            throw std::runtime_error(("These tours could not be changed: " + written.failed.join(", ")).toStdString());
        setState({.success = true, .updatedCount = written.count, .wasFreeze = isFreeze});
    } catch (const std::exception &error) {
        debugPrint(QStringLiteral("Error %1 templates: %2")
                       .arg(isFreeze ? "freezing" : "resetting", QString::fromUtf8(error.what())));
        change([&error](RoleResetState &state) { state.error = QString::fromUtf8(error.what()); });
    }
}
