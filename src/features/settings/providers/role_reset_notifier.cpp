#include "features/settings/providers/role_reset_notifier.h"

#include "core/log/debug_print.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/domain/email_templates.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"

namespace {

bool hasNote(const Tour &tour, const QString &title) {
    return std::any_of(tour.notes.begin(), tour.notes.end(),
                       [&title](const auto &note) { return note->title == title; });
}

} // namespace

Task<> RoleResetNotifier::resetTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(false, isArtist); });
}

Task<> RoleResetNotifier::freezeTemplates(bool isArtist) {
    return runs.run({}, [this, isArtist] { return run(true, isArtist); });
}

Task<> RoleResetNotifier::run(bool isFreeze, bool isArtist) {
    setState({.isLoading = true, .updatedCount = state().updatedCount, .wasFreeze = isFreeze});
    try {
        const int count = co_await write(isFreeze, isArtist);
        setState({.success = true, .updatedCount = count, .wasFreeze = isFreeze});
    } catch (const std::exception &error) {
        debugPrint(QStringLiteral("Error %1 templates: %2")
                       .arg(isFreeze ? "freezing" : "resetting", QString::fromUtf8(error.what())));
        change([&](RoleResetState &state) {
            state.isLoading = false;
            state.error = QString::fromUtf8(error.what());
        });
    }
}

Task<int> RoleResetNotifier::write(bool isFreeze, bool isArtist) {
    const auto user = scope.read(signedInUserProvider);
    if (!user) throw std::runtime_error("Please sign in first.");
    const auto settings = scope.read(settingsProvider).data;
    const auto repository = scope.read(tourRepositoryProvider);
    using Existing = TourRepository::Existing;
    int count = 0;
    for (const auto &listed : co_await repository->getTours(user->id)) {
        if (user->assignedTours.contains(listed->id)) continue;
        const auto tour = co_await repository->ensureTourDetailsLoaded(user->id, listed->id);
        if (!tour) continue;
        QList<TourRepository::NoteText> notes;
        for (const auto kind : allEmailKinds)
            if (!isFreeze || !hasNote(*tour, templateNoteTitle(kind)))
                notes.append({templateNoteTitle(kind), emailTemplate(kind, isArtist, settings)});
        if (notes.isEmpty()) continue;
        co_await repository->updateTourNotes(user->id, tour->id, notes, isFreeze ? Existing::Keep : Existing::Replace);
        ++count;
    }
    co_return count;
}
