#include "features/papers/widgets/email_all_papers.h"

#include "features/mail/widgets/many_mails.h"
#include "features/papers/domain/paper_status.h"
#include "features/papers/widgets/signature_question.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

Tour withMailed(Tour tour, const PaperKey &paper) {
    if (statusIn(tour, paper) == PaperStatus::Open) // it may have been signed or paid meanwhile
        tour = withPaperStatus(std::move(tour), paper, IssuedStatusAction::markIssued, {});
    if (paper.kind != DocumentKind::invoice) return tour;
    return withInvoice(std::move(tour), paper, [](Invoice &invoice) { invoice.sent = true; });
}

// At its turn.
PaperKey expectUnissued(Scope &scope, const QString &tourId, const PaperKey &paper, const QString &name) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    const auto status = tour ? statusIn(*tour, paper) : std::nullopt;
    if (!status) throw std::runtime_error(("This " + name + " was deleted.").toStdString());
    if (status == PaperStatus::Open) return paper;
    throw std::runtime_error(("This " + name + " was issued meanwhile.").toStdString());
}

ManyMails sendingOf(Scope &scope, const QString &tourId, const PaperEntries &papers, const PaperMails &mails,
                    const QString &document) {
    QHash<QString, PaperKey> keys; // by what the mails call them
    QList<MailItem> items;
    for (const PaperEntry &paper : papers) {
        items.append({paper.key.text(), paper.client, paper.title});
        keys.insert(items.last().key, paper.key);
    }
    const auto unissued = [&scope, tourId, keys, name = document.toLower()](const QString &mail) {
        return expectUnissued(scope, tourId, keys[mail], name);
    };
    const auto markMailed = [keys](Tour latest, const QStringList &mails) {
        for (const QString &mail : mails) latest = withMailed(std::move(latest), keys[mail]);
        return latest;
    };
    return {.tourId = tourId,
            .items = items,
            .write = [=](const QString &mail) { return mails.write(unissued(mail)); },
            .record = changeWhenSent(scope, tourId, markMailed),
            .makeFile = [=](const QString &mail) { return mails.makeFile(unissued(mail)); },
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
    const PaperEntries papers = mails.find(*tour);
    if (papers.isEmpty())
        co_return showSnackBar({.text = "No unissued " + name + "s with valid emails found.", .context = screen});
    const ManyMailsQuestion question{.title = "Email All " + document + "s?",
                                     .found = "unissued " + name,
                                     .document = name + " PDF",
                                     .recipient = "client"};
    if (!co_await confirmMany(screen, provider, papers.size(), question) || !screen) co_return;
    if (scope.read(tourRightsProvider(tourId)).isReadOnly) co_return;
    const auto isSigned = [&tour](const PaperEntry &paper) {
        return paper.key.kind == DocumentKind::contract && paperIn(tour->documents, paper.key)->isSigned;
    };
    if (std::ranges::any_of(papers, isSigned) && !co_await askAboutSignature(scope, screen)) co_return;
    if (!screen) co_return;
    co_await sendMany(scope, screen, provider, sendingOf(scope, tourId, papers, mails, document));
}
