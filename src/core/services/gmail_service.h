#pragma once
// The user's Gmail mailbox. This version can't sign in to it, only forget a sign-in of another one.
#include "core/platform/preferences.h"
#include "core/platform/secret_store.h"

class GmailApi; // what an authorised user can do with the mailbox

class GmailService : public QObject {
public:
    GmailService(std::shared_ptr<KeyValueStore> preferences, std::shared_ptr<SecretStore> secrets);

    Task<std::shared_ptr<GmailApi>> signIn(); // null: refused or failed
    Task<bool> isSignedIn();
    Task<> signOut(); // never fails

private:
    const std::shared_ptr<KeyValueStore> preferences; // of older versions
    const std::shared_ptr<SecretStore> secrets;
};

std::shared_ptr<GmailService> makeGmailService(Ref &ref);
inline constexpr Service<GmailService> gmailServiceProvider{&makeGmailService};
