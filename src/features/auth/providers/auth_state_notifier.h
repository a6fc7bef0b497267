#pragma once
// Who is signed in: restored at the start, until the user signs out or the session is 30 days old. What belongs to the
// user elsewhere listens to signedInUserProvider, or to signedInUserIdProvider when only another user matters.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "shared/domain/app_user.h"

class AuthRepository;
class AuthService;

using AuthState = AsyncValue<std::optional<AppUser>>; // its error is why a sign-in was refused, for people

class AuthStateNotifier : public Notifier<AuthState> {
public:
    explicit AuthStateNotifier(Ref &ref);
    void started() override;

    Task<> login(QString userName, QString password); // does nothing while another sign-in runs
    Task<> logout(bool clearReason = true);           // fails, and changes nothing, when the session can't be removed
    Task<> expire(QString reason);                    // signs out, once nothing is half entered, and has it told why
    Task<> expireWhenOld();                           // after 30 days, once he can sign in again
    Task<bool> deleteAccount();                       // and signs out; answers whether the web service did it

    void updateToken(const QString &token);
    void
    updateUser(AppUser user); // as the web service or a change of ours has it now; ignored when another is signed in

private:
    Task<> checkInitialAuthStatus();
    Task<std::optional<AppUser>> restoredUser();
    Task<> forgetPreviousUser(QString userId);
    Task<> signOut();
    Task<> expireAfterInput(QString reason);
    bool isSigningOut() const { return signingOut && !signingOut->ready(); }

    const std::shared_ptr<AuthService> service;
    const std::shared_ptr<AuthRepository> repository;
    std::optional<Task<>> signingOut; // the latest
    bool waitsForInput = false;
};

inline constexpr NotifierProvider<AuthStateNotifier> authStateProvider;

std::optional<AppUser> signedInUser(Ref &ref);
inline constexpr Derived<std::optional<AppUser>> signedInUserProvider{&signedInUser}; // none also while it loads
QString signedInUserId(Ref &ref);
inline constexpr Derived<QString> signedInUserIdProvider{&signedInUserId}; // empty when nobody is

inline constexpr StateProvider<std::function<bool()>> holdsInputProvider; // tells it of the window's dialogs
inline constexpr StateProvider<QString> logoutReasonProvider;             // to be shown after a forced sign-out, once
inline constexpr StateProvider<bool> initialAuthCheckCompleted;           // until then nobody knows who is signed in
inline constexpr StateProvider<bool> isInitialSyncingProvider;            // the first synchronisation after a sign-in
inline constexpr StateProvider<bool> sessionEndsWithThisRunProvider;      // this machine has no place for its tokens
