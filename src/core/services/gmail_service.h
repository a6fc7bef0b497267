#pragma once
// The way into the user's Gmail mailbox. The user is asked in the browser, once: the consent is kept by the key store.
// A screen calls signInToGmail() (gmail_sign_in.h), which tells that the browser is waited for.
#include "core/async/serial_queue.h"
#include "core/platform/opener.h"
#include "core/platform/preferences.h"
#include "core/platform/secret_store.h"
#include "core/services/gmail_api.h"

#include <QPointer>

class ConsentListener;

class GmailService : public QObject {
public:
    struct Needs {
        Installation::OAuthClient client;
        std::shared_ptr<KeyValueStore> preferences;
        std::shared_ptr<SecretStore> secrets;
        std::shared_ptr<Opener> opener;
        std::shared_ptr<Clock> clock;
        std::shared_ptr<Connectivity> connectivity = {};
        std::shared_ptr<DesktopFailures> failures = std::make_shared<DesktopFailures>();
    };
    explicit GmailService(Needs needs);

    // Of the user who has signed in to it, else null. Opens no browser, but until it isOpen() a locked key store may ask:
    // what goes on by itself waits for that.
    Task<std::shared_ptr<GmailApi>> mailbox();
    bool isOpen() const { return bool(current); }

    // The same, after asking in the browser when need be. Null when the user refuses, cancels or takes more than 5
    // minutes, and when it fails. Whoever calls while the browser is waited for gets that answer. Throws
    // GmailBoxUnticked.
    Task<std::shared_ptr<GmailApi>> signIn();
    void cancelSignIn();
    const QUrl &consentPage() const { return consent; } // where he is asked, for browsers that don't open by themselves

    Task<bool> isSignedIn();
    Task<>
    signOut(); // never fails; nobody comes in with this sign-in any more, also when the key store can't forget it

private:
    Task<std::shared_ptr<GmailApi>> findOrAsk(std::stop_token stop);
    Task<std::shared_ptr<GmailApi>> askInBrowser(std::stop_token stop);
    Task<bool> openConsentPage();
    std::shared_ptr<GmailApi> open(const GmailCredentials &credentials);
    Task<> forget();

    Task<std::optional<GmailCredentials>> readRecord();
    Task<std::optional<QString>> storedText();
    Task<> writeRecord(GmailCredentials credentials);
    Task<> removeRecord();

    const Needs needs;
    std::shared_ptr<GmailApi> current;
    std::optional<Task<std::shared_ptr<GmailApi>>> signingIn; // the latest
    std::stop_source attempt;                                 // ends what was begun for the user before
    QPointer<ConsentListener> listening;
    QUrl consent;
    SerialQueue store;
};

std::shared_ptr<GmailService> makeGmailService(Ref &ref);
inline constexpr Service<GmailService> gmailServiceProvider{&makeGmailService};
