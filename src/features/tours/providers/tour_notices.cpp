#include "features/tours/providers/tour_notices.h"

#include "core/utils/formatters.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/domain/doubled_numbers.h"
#include "features/tours/domain/noticed_part.h"
#include "features/tours/domain/split_contracts.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

QString aboutReopenedShows(const QStringList &venues) {
    if (venues.isEmpty()) return {};
    return "Somebody changed the details of the show at " + inOneLine(venues) +
           " while they were locked as agreed. They are open again: look at them, then lock them.";
}

QString aboutDoubledNumbers(const QStringList &numbers) {
    if (numbers.isEmpty()) return {};
    return "Two invoices have the same number: " + numbers.join("; ") +
           ". Delete the one that nobody has got yet, and create it again.";
}

QString aboutDoubledBills(const QStringList &bills) {
    if (bills.isEmpty()) return {};
    return "The same item is billed twice: to " + bills.join("; to ") +
           ". If that is a mistake, delete the invoice that nobody has got yet.";
}

QString aboutSplitContracts(const QStringList &contracts) {
    if (contracts.isEmpty()) return {};
    return "Somebody changed the text of " + inOneLine(contracts) +
           " while somebody else signed or sent it. What was signed or sent stays as it is, and the new text stands "
           "beside it as a contract of its own. Delete the one that you don't need.";
}

} // namespace

void addTourNotice(Scope &scope, const QString &notice) {
    scope.write(tourNoticesProvider, scope.read(tourNoticesProvider) << notice);
}

void tellOfNews(Scope &scope, const Tour &before, const Tour &now) {
    const ShownAccount shown{scope.read(viewingGuestToursProvider), scope.read(selectedGuestMainAccountIdProvider)};
    const auto seen = noticedPart(now, scope.read(signedInUserProvider), shown, scope.read(settingsProvider).data);
    if (!seen) return;
    QStringList notices{
        aboutReopenedShows(reopenedShows(before, *seen)), aboutSplitContracts(splitContracts(before, *seen)),
        aboutDoubledNumbers(doubledNumbers(before, *seen)), aboutDoubledBills(doubledBills(before, *seen))};
    notices.removeAll(QString());
    for (const QString &notice : std::as_const(notices)) addTourNotice(scope, notice);
}
