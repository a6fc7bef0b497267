#include "features/contracts/domain/contract_list.h"

#include "core/utils/formatters.h"
#include "core/values/stable_sort.h"
#include "features/contracts/domain/contract_text.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/domain/recipient.h"
#include "features/shared/domain/delta_text.h"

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

// Days and months that a text names within the tour: "17 March 2027", "March 17th", "2027-03-17".
QList<QDate> datesWithin(const Tour &tour, const QString &text) {
    static const QString months =
        "(January|February|March|April|May|June|July|August|September|October|November|December)";
    static const QRegularExpression form("\\b(\\d{1,2})(?:st|nd|rd|th)?(?: of)? " + months + "\\b|\\b" + months +
                                         " (\\d{1,2})(?:st|nd|rd|th)?\\b|\\b\\d{4}-(\\d{2})-(\\d{2})\\b");
    const QLocale english(QLocale::English);
    QList<QDate> dates;
    if (!tour.startDate || !tour.endDate) return dates;
    const QDate first = tour.startDate->date(), last = tour.endDate->date();
    for (const auto &match : form.globalMatch(text)) {
        const QString name = match.captured(2) + match.captured(3);
        int month = match.captured(5).toInt();
        for (int each = 1; each <= 12 && !name.isEmpty(); ++each)
            if (english.monthName(each) == name) month = each;
        const int day = (match.captured(1) + match.captured(4) + match.captured(6)).toInt();
        for (int year = first.year(); year <= last.year(); ++year)
            if (const QDate date(year, month, day); first <= date && date <= last) dates << date;
    }
    return dates;
}

// It names a date of the tour, and none of the client's.
bool isForAnotherDate(const SavedDocument &contract, const Recipient &client, const Tour &tour) {
    const QList<QDate> named = datesWithin(tour, stripHtml(contract.content));
    return !named.isEmpty() && !client.dates.isEmpty() &&
           std::ranges::none_of(client.dates, [&named](const auto &date) { return named.contains(date.date()); });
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
        if (client && isForAnotherDate(*contract, *client, tour)) otherDate << each.client;
        if (contract && !placeholdersIn(contract->content).isEmpty()) unfilled << each.client + " (" + each.title + ')';
    }
    otherDate.removeDuplicates();
    unfilled.removeDuplicates();
    if (!otherDate.isEmpty())
        cautions << "Written for another date than the show has now: " + inOneLine(otherDate) + '.';
    if (!unfilled.isEmpty())
        cautions << "Something in [brackets] is still to be filled in: " + inOneLine(unfilled) + '.';
    return cautions;
}
