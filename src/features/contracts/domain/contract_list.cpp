#include "features/contracts/domain/contract_list.h"

#include "core/utils/date_format.h"
#include "core/utils/formatters.h"
#include "core/values/stable_sort.h"
#include "features/contracts/domain/contract_text.h"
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

// What was entered where the form asks when the show is.
QString showDateIn(const SavedDocument &contract) {
    static const QRegularExpression key(
        "(SHOW|PERFORMANCE|CONCERT|GIG|VENUE_NAME_AND)_DATE|DATE_OF_(SHOW|PERFORMANCE|CONCERT)");
    for (const auto &[field, value] : contract.formData)
        if (field.contains(key)) return value.text();
    return {};
}

bool isForAnotherDate(const SavedDocument &contract, const Recipient &client) {
    static const QRegularExpression anyDate("\\d{4}");
    const QString entered = showDateIn(contract);
    return entered.contains(anyDate) && !client.dates.isEmpty() &&
           std::ranges::none_of(client.dates, [&](const auto &date) {
               return entered.contains(DateFormat("MMMM d, yyyy")(date)) ||
                      entered.contains(DateFormat("yyyy-MM-dd")(date));
           });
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

QStringList contractCautions(const PaperEntries &contracts, const Tour &tour) {
    QStringList otherDate, unfilled, cautions;
    for (const PaperEntry &each : contracts) {
        const auto contract = paperIn(tour.documents, each.key);
        const auto client = contract ? recipientOf(tour, contract->clientType, contract->clientId) : std::nullopt;
        if (client && isForAnotherDate(*contract, *client)) otherDate << each.client;
        if (contract && !placeholdersIn(contract->content).isEmpty()) unfilled << each.client;
    }
    otherDate.removeDuplicates();
    unfilled.removeDuplicates();
    if (!otherDate.isEmpty())
        cautions << "The show has moved since the contract was written: " + inOneLine(otherDate) + '.';
    if (!unfilled.isEmpty())
        cautions << "Something in [brackets] is still to be filled in: " + inOneLine(unfilled) + '.';
    return cautions;
}
