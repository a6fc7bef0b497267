#include "features/papers/widgets/email_all_papers.h"

#include "core/utils/validators.h"
#include "features/mail/widgets/many_mails.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/providers/own_signatures.h"
#include "features/papers/widgets/signature_question.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

// At its turn.
PaperKey expectUnissued(Scope &scope, const QString &tourId, const PaperKey &paper, const QString &name) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    const auto status = tour ? statusIn(*tour, paper) : std::nullopt;
    if (!status) throw NotToBeSent(("This " + name + " was deleted.").toStdString());
    if (status == PaperStatus::Open) return paper;
    throw NotToBeSent(("This " + name + " was issued meanwhile.").toStdString());
}

bool isSignedByOthers(Scope &scope, const Tour &tour, const PaperKey &paper) {
    const auto contract = paperIn(tour.documents, paper);
    const auto signatory = contract ? signatoryOf(*contract, tour.id, ownSignatures(scope)) : Signatory::Nobody;
    return signatory == Signatory::Others || signatory == Signatory::OthersSinceThen;
}

// Nobody has asked the user about it.
void expectNoNewSignature(Scope &scope, const Tour &whenAsked, const PaperKey &paper) {
    const auto tour = scope.read(tourProvider(whenAsked.id)).value();
    if (tour && isSignedByOthers(scope, *tour, paper) && !isSignedByOthers(scope, whenAsked, paper))
        throw NotToBeSent("Somebody else has signed this contract meanwhile.");
}

QList<Shared<SavedDocument>> contractsIn(const PaperEntries &papers, const Tour &tour) {
    QList<Shared<SavedDocument>> contracts;
    for (const PaperEntry &paper : papers)
        if (const auto contract = paperIn(tour.documents, paper.key)) contracts << contract;
    return contracts;
}

QStringList takeUnreachable(PaperEntries &papers) {
    QStringList leftOut;
    papers.removeIf([&leftOut](const PaperEntry &paper) {
        if (isValidEmail(paper.email)) return false;
        leftOut << (paper.client.isEmpty() ? paper.title : paper.client) + ": " + paper.email;
        return true;
    });
    leftOut.removeDuplicates();
    return leftOut;
}

ManyMails sendingOf(Scope &scope, const Shared<Tour> &tour, const PaperEntries &papers, const PaperMails &mails,
                    const QString &document) {
    const QString tourId = tour->id;
    QHash<QString, PaperKey> keys; // by what the mails call them
    QList<MailItem> items;
    for (const PaperEntry &paper : papers) {
        items.append({mailKeyOf(*tour, paper.key), paper.client, paper.title});
        keys.insert(items.last().key, paper.key);
    }
    const auto unissued = [&scope, tour, keys, name = document.toLower()](const QString &mail) {
        const PaperKey paper = expectUnissued(scope, tour->id, keys[mail], name);
        expectNoNewSignature(scope, *tour, paper);
        return paper;
    };
    const auto whenMade = std::make_shared<QHash<QString, Shared<Tour>>>(); // the files, by their mails
    const auto makeFile = [=, &scope](const QString &mail) {
        const PaperKey paper = unissued(mail);
        whenMade->insert(mail, scope.read(tourProvider(tourId)).value());
        return mails.makeFile(paper);
    };
    const auto markMailed = [tour, keys, whenMade](Tour latest, const QStringList &mails) {
        for (const QString &mail : mails) latest = withMailed(latest, keys[mail], *whenMade->value(mail, tour));
        return latest;
    };
    return {.tourId = tourId,
            .items = items,
            .write = [=](const QString &mail) { return mails.write(unissued(mail)); },
            .record = changeWhenSent(scope, tourId, markMailed),
            .makeFile = makeFile,
            .title = "Sending " + document + "s",
            .document = document};
}

} // namespace

Task<> emailAllPapers(Scope &scope, QWidget *context, QString tourId, PaperMails mails) {
    const QPointer<QWidget> screen = context;
    const QString document = mails.kind == DocumentKind::invoice ? "Invoice" : "Contract", name = document.toLower();
    const QString provider = co_await providerForMany(scope, screen, tourId, "Bulk " + name + "s are");
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (provider.isEmpty() || !screen || !tour) co_return;
    PaperEntries papers = mails.find(*tour);
    const QStringList leftOut = takeUnreachable(papers);
    if (papers.isEmpty())
        co_return showSnackBar(
            {.text = "No unissued " + name + "s with valid emails found." + tellLeftOut(leftOut), .context = screen});
    const ManyMailsQuestion question{.title = "Email All " + document + "s?",
                                     .found = "unissued " + name,
                                     .document = name + " PDF",
                                     .recipient = "client",
                                     .leftOut = leftOut,
                                     .caution = mails.cautions(papers, *tour).join("\n\n")};
    const bool isWanted = co_await askBeforeMailing(
        scope, screen, tourId, contractsIn(papers, *tour),
        {.text = textOf(question, provider, papers.size()), .title = question.title, .answer = startLabel(question)});
    if (!isWanted || !screen || scope.read(tourRightsProvider(tourId)).isReadOnly) co_return;
    co_await sendMany(scope, screen, provider, sendingOf(scope, tour, papers, mails, document));
}
