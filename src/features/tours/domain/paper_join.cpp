#include "features/tours/domain/paper_join.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/list_join.h"
#include "features/tours/domain/possible_bases.h"
#include "features/tours/domain/split_contracts.h"

#include <QSet>

namespace {

QString numberOrNone(const Json &number) { return number.toInteger() == 0 ? QString() : number.text(); }

enum Standing { Draft, SignedHere, Issued, Done }; // done: signed by the client, or paid

Standing standingOf(const Json &paper) {
    const QString status = paper[u"issuedStatus"].toString().toLower();
    if (status == "signed" || status == "executed" || status == "paid" || paper[u"paid"].toBool()) return Done;
    if (status == "issued") return Issued;
    return paper[u"isSigned"].toBool() ? SignedHere : Draft;
}

// Whole, as the one side has it that gave it its standing or took that away.
Json joinIssued(const Sides &paper) {
    const Standing here = standingOf(paper.mine), there = standingOf(paper.theirs);
    if (here == there || !changedByThem(paper)) return joinAsOneValue(paper);
    const bool isRaised = std::max(here, there) > standingOf(paper.common.latest());
    return (here > there) == isRaised ? paper.mine : paper.theirs;
}

bool isDraft(const Sides &paper) { return !standingOf(paper.mine) && !standingOf(paper.theirs); }

bool mayBeWritten(const Sides &paper) { // nobody has signed its text
    if (isDraft(paper)) return true;
    const auto isIssued = [](const Json &side) { return standingOf(side) == Issued && !side[u"isSigned"].toBool(); };
    return isIssued(paper.mine) && isIssued(paper.theirs);
}

Json joinRelease(const Sides &release) {
    static const Rules rules{.groups = {}, .joins = {{"content", &joinDocumentText}}};
    return joinKeyByKey(release, rules);
}

// ---- a contract that one side signed or sent while the other changed its text ----

qint64 idOf(const Json &contract) { return contract[u"id"].toInteger(); }

using Mark = bool (*)(const Json &contract);

bool isDone(const Json &contract) { return standingOf(contract) == Done; }
bool isSent(const Json &contract) { return standingOf(contract) >= Issued; }
bool isSigned(const Json &contract) { return contract[u"isSigned"].toBool() || isDone(contract); }

QSet<qint64> idsIn(const Json &contracts) {
    QSet<qint64> ids;
    for (const Json &contract : contracts.list()) ids << idOf(contract);
    return ids;
}

Json contractIn(const Json &contracts, qint64 id) { // none when several have this id
    const auto hasId = [id](const Json &contract) { return idOf(contract) == id; };
    const Json::List &all = contracts.list();
    return std::ranges::count_if(all, hasId) == 1 ? *std::ranges::find_if(all, hasId) : Json();
}

JsonObject withId(const Json &contract, qint64 id) {
    JsonObject other = contract.map();
    other.set("id", id);
    return other;
}

bool isChanged(const Sides &value, bool byMe) { return byMe ? mayBeChangedByMe(value) : changedByThem(value); }

bool hasGained(const Sides &contract, bool byMe, Mark mark) {
    if (!mark(byMe ? contract.mine : contract.theirs)) return false;
    const Sides marks = contract.each([mark](const Json &side) { return Json(mark(side)); });
    return marks.mine == marks.theirs ? changedByThem(marks) : joinAsOneValue(marks).toBool();
}

bool isSignedAnew(const Sides &contract, bool byMe) { // in another text
    return isSigned(byMe ? contract.mine : contract.theirs) && isChanged(contract.at("content"), byMe);
}

bool isAgreedSince(const Sides &contract, bool byMe) {
    const auto hasNew = [&](Mark mark) { return hasGained(contract, byMe, mark); };
    return isSignedAnew(contract, byMe) || hasNew(&isSigned) || hasNew(&isSent) || hasNew(&isDone);
}

enum class Second { None, Mine, Theirs };

// Whose text becomes the second contract. Where both have sent or signed a new one, each side makes the same choice.
Second secondOf(const Sides &contract) {
    const Sides text = contract.at("content");
    const bool isMine = isChanged(text, true) && isAgreedSince(contract, false);
    const bool isTheirs = isChanged(text, false) && isAgreedSince(contract, true);
    if (isMine && isTheirs) return text.theirs.toString() < text.mine.toString() ? Second::Mine : Second::Theirs;
    return isMine ? Second::Mine : isTheirs ? Second::Theirs : Second::None;
}

// For who changed the text: the contract as it was signed or sent, and his own as a second one.
Json withSecond(const Json &contracts, const Json &agreed, bool isSentSince) {
    const Json written = contractIn(contracts, idOf(agreed));
    const QSet<qint64> taken = idsIn(contracts);
    qint64 id = idOfSecondContract(idOf(agreed), agreed[u"content"].toString());
    while (taken.contains(id)) ++id;
    JsonObject first = agreed.map(), second = withId(written, id);
    first.set("uploadedFilePath", written[u"uploadedFilePath"]);
    if (!isSentSince) second.set("issuedStatus", "not_issued"); // the client knows another text
    Json::List changed = contracts.list();
    std::ranges::replace(changed, written, Json(first));
    return changed << second;
}

QList<qint64> agreedInOneText(const Sides &contracts) { // while the other side has another
    QHash<qint64, Json> theirs;
    for (const Json &contract : contracts.theirs.list()) theirs.insert(idOf(contract), contract);
    QList<qint64> ids;
    for (const Json &contract : contracts.mine.list()) {
        const Json other = theirs.value(idOf(contract));
        const bool isAgreed = standingOf(contract) != Draft || standingOf(other) != Draft;
        if (isAgreed && !isNothing(other) && !sameContent(contract[u"content"], other[u"content"]))
            ids << idOf(contract);
    }
    std::ranges::sort(ids);
    return ids;
}

Sides withContractsSplit(Sides contracts) {
    for (const qint64 id : agreedInOneText(contracts)) {
        const Sides contract = contracts.each([id](const Json &side) { return contractIn(side, id); });
        if (isNothing(contract.mine) || isNothing(contract.theirs)) continue;
        const Second second = secondOf(contract);
        if (second == Second::None) continue;
        const bool isMine = second == Second::Mine;
        Json &written = isMine ? contracts.mine : contracts.theirs;
        written = withSecond(written, isMine ? contract.theirs : contract.mine,
                             isChanged(contract.at("issuedStatus"), isMine));
        return withContractsSplit(contracts); // the second one may be signed by now, too
    }
    return contracts;
}

// A second contract that both sides have made began with the text that they know of the first one.
Sides withBeginnings(const Sides &contracts) {
    const QSet<qint64> both = idsIn(contracts.mine) & idsIn(contracts.theirs);
    const auto withBeginning = [&](const Json &known) {
        Json::List all = known.list();
        const QSet<qint64> made = both - idsIn(known);
        if (made.isEmpty()) return known;
        for (const Json &contract : known.list()) {
            const Json agreed = contractIn(contracts.mine, idOf(contract));
            const qint64 second = idOfSecondContract(idOf(agreed), agreed[u"content"].toString());
            if (made.contains(second)) all << withId(contract, second);
        }
        return Json(all);
    };
    return {contracts.common.each(withBeginning), contracts.mine, contracts.theirs};
}

// A signature and that it was sent both stay, whoever did which.
void addMarks(JsonObject &joined, const Sides &document) {
    const std::pair<Mark, QStringList> marks[] = {{&isSigned, {"isSigned", "signedAt"}}, {&isSent, {"issuedStatus"}}};
    for (const auto &[mark, keys] : marks)
        for (const bool byMe : {true, false}) {
            if (mark(joined) || !hasGained(document, byMe, mark)) continue;
            for (const QString &key : keys) copyMember(key, byMe ? document.mine : document.theirs, joined);
        }
}

void putUnsignedText(JsonObject &document, const Json &text) {
    if (isDone(document)) document.set("issuedStatus", "not_issued");
    document.set("content", text);
    document.set("isSigned", false);
    document.set("signedAt", Json());
}

Json joinAgreed(const Sides &document) {
    const bool isMine = isSignedAnew(document, true), isTheirs = isSignedAnew(document, false);
    const Json latest = isMine == isTheirs ? joinIssued(document) : isMine ? document.mine : document.theirs;
    const Json text = joinDocumentText(document.at("content"));
    JsonObject joined = latest.map();
    if (sameContent(latest[u"content"], text))
        addMarks(joined, document);
    else
        putUnsignedText(joined, text); // who changed it took the signature off
    return joined;
}

Json joinDocument(const Sides &document) {
    static const Rules rules{.groups = {{{"clientId", "clientName", "clientType"}}},
                             .joins = {{"content", &joinDocumentText}, {"formData", &joinFields}}};
    return mayBeWritten(document) ? joinKeyByKey(document, rules) : joinAgreed(document);
}

// ---- invoices ----

Json joinItems(const Sides &items) {
    return joinList(items, [](const Json &item) { return item[u"description"].toString(); }, {&joinFields});
}

bool sameAmount(const Json &a, const Json &b) {
    return sameContent(a[u"items"], b[u"items"]) && sameContent(a[u"taxRate"], b[u"taxRate"]);
}

Json totalOf(const Json &invoice) {
    try {
        return Invoice::fromMap(invoice).totalOfItems();
    } catch (const ReadError &) { // of a newer version
        return invoice[u"totalAmount"];
    }
}

bool sameClient(const Json &a, const Json &b) {
    return sameContent(a[u"toName"], b[u"toName"]) && sameContent(a[u"clientId"], b[u"clientId"]);
}

Json joinDraft(const Sides &invoice) {
    Rules rules{.groups = {}, .joins = {{"items", &joinItems}, {"notes", &joinLines}}};
    if (!sameClient(invoice.mine, invoice.theirs)) // the address of one is not for the other
        rules.groups << Group{Invoice::clientKeys()};
    JsonObject joined = joinKeyByKey(invoice, rules).map();
    const bool isTheirs = sameAmount(joined, invoice.theirs), isMine = sameAmount(joined, invoice.mine);
    const Json total = isMine     ? invoice.mine[u"totalAmount"]
                       : isTheirs ? invoice.theirs[u"totalAmount"]
                                  : totalOf(joined);
    if (!total.isNull()) joined.set("totalAmount", total);
    return joined;
}

// An issued one is paid whatever is written beside it.
Json joinIssuedInvoice(const Sides &invoice) {
    const Group payment{{"paid", "issuedStatus"}, standingOf(invoice.theirs) > standingOf(invoice.mine)};
    Group text;
    for (const Json &side : {invoice.mine, invoice.theirs})
        for (const auto &member : side.map())
            if (!payment.keys.contains(member.key) && !text.keys.contains(member.key)) text.keys << member.key;
    return joinKeyByKey(invoice, {.groups = {text, payment}, .joins = {}});
}

QString numberAndClient(const Json &invoice) {
    const Json &client = invoice[isNothing(invoice[u"clientId"]) ? u"toName" : u"clientId"];
    return invoice[u"invoiceNumber"].toString() + '\n' + client.toString();
}

QString timeOf(const Json &invoice) { return invoice[u"timestamp"].toString(); }

Json joinInvoice(const Sides &invoice) {
    if (isDraft(invoice)) return joinDraft(invoice);
    const bool areIssued = standingOf(invoice.mine) && standingOf(invoice.theirs);
    return areIssued ? joinIssuedInvoice(invoice) : joinIssued(invoice);
}

// ---- one invoice that two machines made ----

// Whoever bills a tour on both doesn't bill it twice. The earlier one is as it is on each of them.
Json joinTwins(const Json &first, const Json &second) {
    if (timeOf(second) < timeOf(first)) return joinTwins(second, first);
    if (standingOf(first) != standingOf(second)) return standingOf(first) > standingOf(second) ? first : second;
    return standingOf(first) ? first : joinDraft({Json(), first, second});
}

using Places = QList<qsizetype>;

QSet<QString> namesIn(const Json &invoices) {
    QSet<QString> names;
    for (const Json &invoice : invoices.list()) names << numberAndClient(invoice);
    return names;
}

// Those that only this side has made since, by all that makes two of them equal; the earliest first.
QHash<QByteArray, Places> madeOnlyIn(const Json::List &invoices, const Json::List &others, const Common<Json> &common) {
    const QList<Json> bases = possibleBases(common);
    QSet<QString> known = namesIn(bases.first());
    for (const Json &base : bases) known.intersect(namesIn(base));
    const auto isThere = [&others](const Json &invoice) {
        return std::ranges::any_of(others, [&invoice](const Json &other) {
            return timeOf(other) == timeOf(invoice) && numberAndClient(other) == numberAndClient(invoice);
        });
    };
    QHash<QByteArray, Places> made;
    for (qsizetype place = 0; place < invoices.size(); ++place) {
        const Json &invoice = invoices[place];
        const QString name = numberAndClient(invoice);
        if (!known.contains(name) && !isThere(invoice))
            made[contentOf(Json::List{name, invoice[u"items"], invoice[u"taxRate"]})] << place;
    }
    for (Places &places : made)
        std::ranges::sort(places, {}, [&invoices](qsizetype place) { return timeOf(invoices[place]); });
    return made;
}

// Each of mine pairs with one of theirs: two that one machine has made are two.
Sides withTwinsJoined(const Sides &invoices) {
    Json::List mine = invoices.mine.list(), theirs = invoices.theirs.list();
    const auto here = madeOnlyIn(mine, theirs, invoices.common), there = madeOnlyIn(theirs, mine, invoices.common);
    for (const auto &[content, places] : here.asKeyValueRange()) {
        const Places others = there.value(content);
        for (qsizetype i = 0; i < std::min(places.size(), others.size()); ++i)
            mine[places[i]] = theirs[others[i]] = joinTwins(mine[places[i]], theirs[others[i]]);
    }
    return {invoices.common, mine, theirs};
}

} // namespace

Json joinPressReleases(const Sides &releases) {
    return joinList(releases, [](const Json &release) { return numberOrNone(release[u"id"]); }, {&joinRelease});
}

Json joinDocuments(const Sides &documents) {
    return joinList(withBeginnings(withContractsSplit(documents)),
                    [](const Json &document) { return numberOrNone(document[u"id"]); },
                    {.joinElement = &joinDocument, .ownMember = "uploadedFilePath"});
}

// Two machines may give one number to two invoices, also to the same client.
Json joinInvoices(const Sides &invoices) {
    const auto areTwo = [](const Json &mine, const Json &theirs) {
        return isNothing(mine[u"timestamp"]) || mine[u"timestamp"] != theirs[u"timestamp"];
    };
    return joinList(withTwinsJoined(invoices), &numberAndClient,
                    {.joinElement = &joinInvoice, .finer = &timeOf, .areTwo = areTwo});
}

Invoice joinEditedInvoice(const Invoice &known, const Invoice &edited, const Invoice &stored) {
    if (stored == known) return edited;
    Invoice joined = Invoice::fromMap(joinDraft({Json(known.toMap()), edited.toMap(), stored.toMap()}));
    joined.sent = joined.paid = false;
    joined.issuedStatus = edited.issuedStatus;
    joined.timestamp = edited.timestamp;
    return joined;
}
