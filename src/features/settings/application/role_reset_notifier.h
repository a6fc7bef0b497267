#pragma once
// Writes the e-mail templates of a role into the user's tours when the role changes.
#include "core/async/serial_queue.h"
#include "core/state/scope.h"

struct RoleResetState {
    bool isLoading = false;
    bool success = false;
    QString error;                   // why the last one failed
    std::optional<int> updatedCount; // tours written
    bool wasFreeze = false;
    bool operator==(const RoleResetState &) const = default;
};

class RoleResetNotifier : public Notifier<RoleResetState> {
public:
    explicit RoleResetNotifier(Ref &ref) : Notifier(ref, {}) {}

    // Tours on which the user works as a guest are left alone by both. The later one waits for the earlier one.
    Task<> resetTemplates(bool isArtist);  // every tour gets the templates of this role
    Task<> freezeTemplates(bool isArtist); // tours keep what they have, and get what they lack in this role's words
    void resetState() { setState({}); }

private:
    Task<> run(bool isFreeze, bool isArtist);
    SerialQueue runs;
};

inline constexpr NotifierProvider<RoleResetNotifier> roleResetProvider;
