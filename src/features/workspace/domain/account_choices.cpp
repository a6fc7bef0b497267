#include "features/workspace/domain/account_choices.h"

QList<AccountChoice> accountChoices(const AppUser &user, const ShownAccount &shown) {
    QList<AccountChoice> choices{
        {.title = user.displayName.isEmpty() ? "Main Account" : user.displayName + " (Main Account)",
         .email = user.email,
         .isCurrent = !shown.isMainAccount}};
    for (const MainAccount &account : user.mainAccounts) {
        if (!account.hasActiveAccess(user.assignedTours, user.allowArtistCreation, user.allowTourCreation)) continue;
        choices << AccountChoice{.mainAccountId = account.id,
                                 .title = account.displayName.isEmpty() ? "Unknown Account" : account.displayName,
                                 .email = account.email,
                                 .isCurrent = shown.isMainAccount && shown.mainAccountId == account.id};
    }
    return choices;
}
