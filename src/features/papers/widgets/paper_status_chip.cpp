#include "features/papers/widgets/paper_status_chip.h"

#include "core/async/clock.h"
#include "core/theme/state_look.h"
#include "features/mail/providers/mail_doubts.h"
#include "features/papers/providers/own_signatures.h"
#include "features/shared/widgets/status_dialogs.h"
#include "features/tours/presentation/tour_controls.h"

namespace {

StateLook lookOf(PaperStatus status) {
    using namespace StateInk;
    if (status == PaperStatus::Open) return tinted(0xFFF59E0B, inkOfTheme<rust, 0xFFF59E0B>);
    return status == PaperStatus::Issued ? tinted(0xFF448AFF, inkOfTheme<blue, 0xFF82B1FF>)
                                         : tinted(0xFF10B981, inkOfTheme<green, 0xFF34D399>);
}

AppIcon iconOf(PaperStatus status) {
    if (status == PaperStatus::Open) return AppIcon::pending;
    return status == PaperStatus::Issued ? AppIcon::send : AppIcon::checkCircle;
}

} // namespace

Task<bool> askForPaperStatus(Scope &scope, QWidget *context, QString tourId, PaperKey paper, QString name) {
    const QPointer<QWidget> screen = context;
    const auto tour = TourNotifier::keep(scope, tourId);
    const MailDoubts doubts(scope, tourId);
    const auto latest = scope.read(tourProvider(tourId)).value();
    const auto status = latest ? statusIn(*latest, paper) : std::nullopt;
    if (!status) co_return false;
    const auto action = co_await showMarkAsIssuedDialog(context, storedWord(*status, paper.kind), name, paper.kind);
    if (!action || *action == IssuedStatusAction::cancel) co_return false;
    const DateTime now = scope.read(clockProvider)->now();
    const auto invoice = paperIn(latest->invoices, paper);
    const auto change = [paper, action = *action, now, invoice](Tour tour) {
        if (invoice && action == IssuedStatusAction::markIssued && isCorrected(tour, *invoice)) return tour;
        return withPaperStatus(std::move(tour), paper, action, now);
    };
    const auto contract = paper.kind == DocumentKind::contract ? paperIn(latest->documents, paper) : nullptr;
    const auto issue = [paper, latest](Tour tour) { return withMailed(std::move(tour), paper, *latest); };
    const auto store = [&] {
        if (contract && *status == PaperStatus::Open && *action == IssuedStatusAction::markIssued)
            return tour->change(issue); // its text may have changed since
        if (contract && *action == IssuedStatusAction::markSigned) return sign(scope, tourId, contract, change);
        if (contract && *action == IssuedStatusAction::markNotIssued)
            return takeOffSignature(scope, tourId, contract, change);
        return tour->change(change);
    };
    const bool isStored = co_await tellProblem(screen, store());
    if (isStored) doubts.remove({mailKeyOf(*latest, paper)}); // the user has said what became of it
    co_return isStored;
}

PaperStatusChip::PaperStatusChip(QWidget *parent) : Button({}, {}, parent) {}

void PaperStatusChip::setStatus(PaperStatus status, DocumentKind kind) {
    setText(wordFor(status, kind));
    setLook(badgeLook(iconOf(status), lookOf(status)));
    setAccessibleName("Status: " + wordFor(status, kind));
}
