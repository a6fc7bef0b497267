#include "features/settings/domain/account_info.h"

namespace {

AccountInfo known(const QString &name, const QString &email, const QString &id) {
    const auto orDots = [](const QString &text) { return text.isEmpty() ? "..." : text; };
    return {orDots(name), orDots(email), orDots(id)};
}

} // namespace

AccountInfo accountInfo(const std::optional<AppUser> &user, const std::optional<QString> &mainAccountId) {
    if (!user) return {};
    const MainAccount main = user->mainAccount(mainAccountId);
    if (main.id.isEmpty()) return known(user->displayName, user->email, user->id);
    return known(main.displayName.isEmpty() ? "Unknown Account" : main.displayName, main.email, main.id);
}
