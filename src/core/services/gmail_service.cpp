#include "core/services/gmail_service.h"

#include "core/log/debug_print.h"

namespace {

const QString credentialsKey = "gmail_windows_credentials";

} // namespace

std::shared_ptr<GmailService> makeGmailService(Ref &ref) {
    return std::make_shared<GmailService>(ref.read(preferencesProvider), ref.read(secretStoreProvider));
}

GmailService::GmailService(std::shared_ptr<KeyValueStore> preferences, std::shared_ptr<SecretStore> secrets)
    : preferences(std::move(preferences)), secrets(std::move(secrets)) {}

Task<std::shared_ptr<GmailApi>> GmailService::signIn() {
    debugPrint("[GmailService] Sign in failed: this version has no Gmail sign-in");
    co_return nullptr;
}

Task<bool> GmailService::isSignedIn() {
    if (preferences->contains(credentialsKey)) co_return true;
    try {
        co_return (co_await secrets->read(credentialsKey)).has_value();
    } catch (const std::exception &) {
        co_return false;
    }
}

Task<> GmailService::signOut() {
    (void)preferences->remove(credentialsKey);
    try {
        co_await secrets->remove(credentialsKey);
    } catch (const std::exception &failure) {
        debugPrint("[GmailService] Sign out failed: " + QString::fromUtf8(failure.what()));
    }
}
