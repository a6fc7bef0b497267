#include "features/settings/application/role_reset_notifier.h"

#include "core/log/debug_print.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/domain/email_templates.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/reminder.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/providers/tour_repository_provider.h"

Task<> RoleResetNotifier::resetTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(false, isArtist); });
}

Task<> RoleResetNotifier::freezeTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(true, isArtist); });
}

Task<> RoleResetNotifier::run(bool isFreeze, bool isArtist) {
    setState({.updatedCount = state().updatedCount, .wasFreeze = isFreeze});
    const auto loading = during([](RoleResetState &state, bool isOn) { state.isLoading = isOn; });
    try {
        const int count = co_await write(isFreeze, isArtist);
        setState({.success = true, .updatedCount = count, .wasFreeze = isFreeze});
    } catch (const std::exception &error) {
        debugPrint(QStringLiteral("Error %1 templates: %2")
                       .arg(isFreeze ? "freezing" : "resetting", QString::fromUtf8(error.what())));
        change([&error](RoleResetState &state) { state.error = QString::fromUtf8(error.what()); });
    }
}

Task<int> RoleResetNotifier::write(bool isFreeze, bool isArtist) {
    const auto user = scope.read(signedInUserProvider);
    if (!user) throw std::runtime_error("Please sign in first.");
    const auto settings = scope.read(settingsProvider).data;
    const auto repository = scope.read(tourRepositoryProvider);
    int count = 0;
    for (const auto &listed : co_await repository->getTours(user->id)) {
        if (user->assignedTours.contains(listed->id)) continue;
        const auto tour = co_await repository->ensureTourDetailsLoaded(user->id, listed->id);
        if (!tour) continue;
        QList<TourNote> templates;
        for (const auto kind : allEmailKinds)
            if (!isFreeze || !noteTitled(tour->notes, templateNoteTitle(kind)))
                templates << TourNote{.title = templateNoteTitle(kind),
                                      .content = emailTemplate(kind, isArtist, settings)};
        if (templates.isEmpty()) continue;
        debugPrint(QStringLiteral("RESET DBG: Updating templates for tour %1 (%2)...").arg(tour->name, tour->id));
        co_await repository->change(user->id, tour->id, [templates, isFreeze](Tour latest) {
            for (const auto &note : templates)
                if (!isFreeze || !noteTitled(latest.notes, note.title))
                    latest = withNoteContent(std::move(latest), note, note.content);
            return latest;
        });
        ++count;
    }
    co_return count;
}
