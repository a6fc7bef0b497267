#include "features/settings/presentation/role_settings_section.h"

#include "core/theme/app_colors.h"
#include "core/utils/formatters.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "features/auth/providers/account_providers.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/application/role_reset_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/providers/template_saving_provider.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/switch_row.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"

namespace {

enum class RoleChange { Reset, SwitchOnly };
using Close = CustomAppDialog::Closer<RoleChange>;

QWidget *makeQuestion(Scope &scope, bool isArtist, const Close &close) {
    const bool isTourOpen =
        !scope.read(selectedTourIdProvider).isEmpty() || !scope.read(activeTourIdProvider).isEmpty();
    const QString role = isArtist ? "Artist" : "Manager / Agent";
    const QString text =
        QString("You are changing your role to \"%1\"%2.\n\nThis setting determines how email templates "
                "are worded (first-person as an artist vs. third-person as a manager/agent).")
            .arg(role, isTourOpen ? " while a tour is active" : "");
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::m);
    column->addWidget(new TextLabel(text));
    column->addWidget(new TextLabel("Would you like to reset email templates for ALL tours to match your new role?",
                                    {.weight = 700}));
    column->addSpacing(Space::s);
    const auto addAnswer = [&](const QString &label, ButtonKind kind, std::optional<RoleChange> answer) {
        auto *button = new Button(label, {.kind = kind, .minimumHeight = ButtonHeight::bar});
        button->setDefault(answer == RoleChange::SwitchOnly); // Enter must not replace what the user has written
        column->addWidget(button);
        QObject::connect(button, &Button::clicked, content, [close, answer] { close(answer); });
    };
    addAnswer("Proceed with Reset", ButtonKind::filled, RoleChange::Reset);
    addAnswer("Proceed without Reset", ButtonKind::outlined, RoleChange::SwitchOnly);
    addAnswer("Cancel", ButtonKind::text, {});
    return content;
}

// Also when the settings have been left meanwhile.
void tellOutcome(Scope &scope) {
    const RoleResetState state = scope.read(roleResetProvider);
    if (!state.error.isEmpty())
        showSnackBar({.text = "Error resetting templates: " + state.error, .background = &AppTheme::error});
    else if (state.success && !state.wasFreeze)
        showSnackBar({.text = "Email templates reset for " + counted(state.updatedCount.value_or(0), "tour"),
                      .background = successColor});
    if (!state.isLoading) scope.notifier(roleResetProvider).resetState();
}

Task<> changeRole(Scope &scope, QWidget *context, bool isArtist) {
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    RoleResetNotifier &templates = scope.notifier(roleResetProvider);
    if (!scope.read(settingsAccountProvider).isOwn()) // for a visit, which must not change his own tours
        co_return void(tellFailure(context, settings.setIsArtistBooking(isArtist)));

    const AppDialogOptions options{.badge = AppIcon::work, .title = "Change Your Role?", .maxWidth = 500};
    const auto answer = co_await CustomAppDialog::show<RoleChange>(
        context, options, [&scope, isArtist](const Close &close) { return makeQuestion(scope, isArtist, close); });
    if (!answer) co_return;
    std::optional<Task<>> writing;
    if (answer == RoleChange::SwitchOnly) writing = templates.freezeTemplates(!isArtist);
    const auto changed = settings.kept(settings.setIsArtistBooking(isArtist));
    if (!co_await tellFailure(nullptr, changed)) co_return;
    if (answer == RoleChange::Reset) writing = templates.resetTemplates(isArtist);
    co_await *writing;
    tellOutcome(scope);
}

QWidget *makeWaiting() {
    auto *waiting = new QWidget;
    auto *row = rowIn(waiting, Space::m);
    row->setContentsMargins(Space::s, Space::s, Space::s, Space::s);
    row->addWidget(new Spinner(20));
    row->addWidget(new TextLabel("Editing templates...", {.color = AppColors::subtleText}), 1);
    return waiting;
}

QWidget *makeRole(Scope &scope) {
    auto *role = new SwitchRow({.title = "I am the Artist", .icon = AppIcon::artist});
    auto *waiting = makeWaiting();
    auto *manage =
        new Button("Manage Default Templates", {.kind = ButtonKind::outlined, .icon = AppIcon::documentTemplate});
    auto *content = new QWidget;
    auto *column = columnIn(content, Space::m);
    column->addWidget(role);
    column->addWidget(waiting);
    column->addWidget(manage);
    QObject::connect(role, &SwitchRow::wanted, content,
                     [&scope, content](bool isArtist) { (void)changeRole(scope, content, isArtist); });
    QObject::connect(manage, &Button::clicked, content,
                     [&scope] { scope.write(defaultTemplatesScreenVisibleProvider, true); });
    scope.watch(globalTemplateSavingProvider, content, [=](bool isSaving) {
        role->setVisible(!isSaving);
        waiting->setVisible(isSaving);
    });
    return withSettings(scope, content, [role](const AppSettings &settings) {
        role->setChecked(settings.isArtistBooking);
        role->setTexts(settings.isArtistBooking ? "I am the Artist" : "I am a Manager / Agent",
                       settings.isArtistBooking ? "Booking tours for myself" : "Booking tours for others");
    });
}

} // namespace

RoleSettingsSection::RoleSettingsSection(Scope &scope)
    : SettingsSection("Your Role",
                      "Define your primary role when using Velquarin. This is mainly used for email templates.",
                      makeRole(scope)) {}
