#include "core/services/gmail_service.h"

#include "core/http/web_address.h"
#include "core/log/debug_print.h"
#include "core/services/consent_listener.h"

#include <QCryptographicHash>
#include <QRandomGenerator>

namespace {

const QString credentialsKey = "gmail_windows_credentials";
const QString leftoverMark = "mailboxLeftInKeyStore"; // set while the key store holds a sign-in that is over

const QString scopes =
    "https://www.googleapis.com/auth/gmail.send https://www.googleapis.com/auth/gmail.readonly email "
    "profile";

void log(const QString &message) { debugPrint("[GmailService] " + message); }
void log(const QString &what, const std::exception &failure) { log(what + ": " + QString::fromUtf8(failure.what())); }

QString randomText() {
    const QString letters = "AaBbCcDdEeFfGgHhIiJjKkLlMmNnOoPpQqRrSsTtUuVvWwXxYyZz1234567890-._~";
    QString text;
    while (text.size() < 64) text += letters[QRandomGenerator::system()->bounded(int(letters.size()))];
    return text;
}

QString challengeFor(const QString &verifier) {
    return QString::fromLatin1(QCryptographicHash::hash(verifier.toLatin1(), QCryptographicHash::Sha256)
                                   .toBase64(QByteArray::Base64UrlEncoding | QByteArray::OmitTrailingEquals));
}

} // namespace

std::shared_ptr<GmailService> makeGmailService(Ref &ref) {
    return std::make_shared<GmailService>(GmailService::Needs{.client = ref.read(installationProvider).oauth,
                                                              .preferences = ref.read(preferencesProvider),
                                                              .secrets = ref.read(secretStoreProvider),
                                                              .opener = ref.read(openerProvider),
                                                              .clock = ref.read(clockProvider),
                                                              .connectivity = ref.read(platformConnectivityProvider),
                                                              .failures = ref.read(desktopFailuresProvider)});
}

GmailService::GmailService(Needs needs) : needs(std::move(needs)) {}

std::shared_ptr<GmailApi> GmailService::open(const GmailCredentials &credentials) {
    const auto forgetIt = [service = QPointer<GmailService>(this)](const GmailApi &over) {
        if (service && service->current.get() == &over) (void)service->forget();
    };
    return current = std::make_shared<GmailApi>(GmailApi::Needs{.client = needs.client,
                                                                .credentials = credentials,
                                                                .clock = needs.clock,
                                                                .onSignInOver = forgetIt,
                                                                .connectivity = needs.connectivity});
}

Task<std::shared_ptr<GmailApi>> GmailService::mailbox() {
    if (!current) {
        const auto stop = attempt.get_token();
        const auto stored = co_await store.run({}, [this] { return readRecord(); });
        if (stop.stop_requested()) co_return nullptr;
        if (!current && stored) open(*stored);
    }
    const auto found = current;
    if (!found || !co_await found->isUsable()) co_return nullptr;
    co_return found;
}

Task<std::shared_ptr<GmailApi>> GmailService::signIn() {
    if (!signingIn || signingIn->ready()) signingIn = findOrAsk(attempt.get_token());
    const auto running = *signingIn;
    co_return co_await running;
}

void GmailService::cancelSignIn() {
    attempt.request_stop();
    attempt = std::stop_source();
    signingIn.reset();
    if (listening) listening->end();
}

Task<std::shared_ptr<GmailApi>> GmailService::findOrAsk(std::stop_token stop) {
    try {
        if (const auto known = co_await mailbox()) co_return known;
        if (stop.stop_requested()) co_return nullptr;
        co_return co_await askInBrowser(stop);
    } catch (const GmailBoxUnticked &) {
        throw;
    } catch (const std::exception &failure) {
        log("Sign in failed", failure);
        co_return nullptr;
    }
}

Task<std::shared_ptr<GmailApi>> GmailService::askInBrowser(std::stop_token stop) {
    if (needs.client.id.isEmpty()) throw std::runtime_error("VELQUARIN_OAUTH_CLIENT_ID is not set");
    const QString state = randomText(), verifier = randomText();
    auto listener = std::make_unique<ConsentListener>(state);
    const QString redirectAddress = listener->address();
    // Unless it is asked for anew, a consent that was given earlier brings nothing that could renew the sign-in.
    consent = webAddress(needs.client.authorisation, query({{"client_id", needs.client.id},
                                                            {"redirect_uri", redirectAddress},
                                                            {"response_type", "code"},
                                                            {"scope", scopes},
                                                            {"code_challenge", challengeFor(verifier)},
                                                            {"code_challenge_method", "S256"},
                                                            {"access_type", "offline"},
                                                            {"prompt", "select_account consent"},
                                                            {"state", state}}));
    listening = listener.get();
    if (!co_await openConsentPage()) co_return nullptr;
    (void)listener->endAfter(needs.clock, std::chrono::minutes(5));
    const QString code = co_await listener->code();
    listener.reset();
    if (code.isEmpty() || stop.stop_requested()) co_return nullptr;

    const auto credentials =
        co_await exchangeConsent(needs.client, {code, redirectAddress, verifier}, needs.clock, stop);
    if (stop.stop_requested()) co_return nullptr;
    const auto opened = open(credentials);
    co_await store.run({}, [this, credentials] { return writeRecord(credentials); });
    co_return opened;
}

Task<bool> GmailService::openConsentPage() {
    if (co_await openOrTell(needs.opener, consent, needs.failures)) co_return true;
    log("Could not launch URL: " + consent.toString(QUrl::RemoveQuery));
    co_return false;
}

Task<bool> GmailService::isSignedIn() {
    if (current) co_return true;
    try {
        if (needs.preferences->contains(leftoverMark)) co_return false;
        co_return (co_await storedText()).has_value();
    } catch (const std::exception &) {
        co_return false;
    }
}

Task<> GmailService::signOut() {
    cancelSignIn();
    return forget();
}

Task<> GmailService::forget() {
    if (const auto open = std::exchange(current, nullptr)) open->close();
    return store.run({}, [this] { return removeRecord(); });
}

// ---- What the key store keeps ----

Task<std::optional<QString>> GmailService::storedText() {
    if (auto kept = co_await needs.secrets->read(credentialsKey)) co_return kept;
    if (!needs.preferences->contains(credentialsKey)) co_return std::nullopt; // where older versions had it
    co_return needs.preferences->value(credentialsKey).toString();
}

Task<std::optional<GmailCredentials>> GmailService::readRecord() {
    if (needs.preferences->contains(leftoverMark)) {
        co_await removeRecord();
        co_return std::nullopt;
    }
    try {
        const auto text = co_await storedText();
        if (!text) co_return std::nullopt;
        const auto credentials = GmailCredentials::fromRecord(*text);
        if (needs.preferences->contains(credentialsKey)) co_await writeRecord(credentials);
        co_return credentials;
    } catch (const ReadError &failure) {
        log("Error parsing cached credentials", failure);
    } catch (const std::exception &failure) {
        log("The key store can't be read", failure);
        co_return std::nullopt;
    }
    co_await removeRecord();
    co_return std::nullopt;
}

Task<> GmailService::writeRecord(GmailCredentials credentials) {
    try {
        co_await needs.secrets->write(credentialsKey, credentials.toRecord());
        (void)needs.preferences->remove(credentialsKey);
        (void)needs.preferences->remove(leftoverMark);
    } catch (const std::exception &failure) {
        log("This sign-in lasts until the application ends", failure);
    }
}

Task<> GmailService::removeRecord() {
    (void)needs.preferences->remove(credentialsKey);
    try {
        co_await needs.secrets->remove(credentialsKey);
        (void)needs.preferences->remove(leftoverMark);
    } catch (const std::exception &failure) {
        log("Sign out failed", failure);
        (void)needs.preferences->set(leftoverMark, true);
    }
}
