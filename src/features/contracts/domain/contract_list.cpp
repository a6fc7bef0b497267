#include "features/contracts/domain/contract_list.h"

#include "core/values/stable_sort.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/domain/recipient.h"

namespace {

QList<Shared<SavedDocument>> newestFirst(const Tour &tour) {
    QList<Shared<SavedDocument>> contracts = tour.documents;
    stableSort(contracts, [](const auto &a, const auto &b) { return a->createdAt.isAfter(b->createdAt); });
    return contracts;
}

QStringList filtersOf(const SavedDocument &contract) {
    QStringList filters;
    if (countsAsSigned(contract)) filters << ContractFilter::isSigned;
    if (statusOf(contract) == PaperStatus::Issued) filters << ContractFilter::isAwaited;
    if (statusOf(contract) == PaperStatus::Open) filters << ContractFilter::isDraft;
    return filters;
}

PaperEntries entriesOf(const QList<Shared<SavedDocument>> &contracts) {
    PaperEntries entries;
    for (const auto &contract : contracts)
        entries.append({.key = keyOf(*contract),
                        .title = contract->documentName,
                        .client = contract->clientName.value_or(QString()),
                        .clientType = contract->clientType.value_or(QString()),
                        .filters = filtersOf(*contract)});
    return entries;
}

} // namespace

PaperEntries contractEntries(const Tour &tour) { return entriesOf(newestFirst(tour)); }

PaperEntries mailableContracts(const Tour &tour) {
    QList<Shared<SavedDocument>> contracts = newestFirst(tour);
    contracts.removeIf([](const auto &each) { return statusOf(*each) != PaperStatus::Open || !each->clientId; });
    PaperEntries mailable;
    const auto emails = contracts.isEmpty() ? QHash<QString, QString>() : recipientEmails(tour);
    for (const auto &each : std::as_const(contracts)) {
        const auto email = emails.constFind(each->clientType.value_or(QString()) + '-' + *each->clientId);
        if (email == emails.cend()) continue;
        mailable << entriesOf({each});
        mailable.last().email = *email;
    }
    return mailable;
}
