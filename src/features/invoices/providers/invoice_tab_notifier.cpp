#include "features/invoices/providers/invoice_tab_notifier.h"

#include "core/async/clock.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/papers/domain/paper_status.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/work/providers/unsaved_work.h"

namespace {

Tour openTour(Scope &scope, const QString &tourId) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return tour ? *tour : Tour();
}

// A guest bills in his host's tour, too, and has an account of his own.
bool isFrom(const std::optional<AppUser> &user, const Invoice &invoice) {
    return user && !user->email.isEmpty() && invoice.fromEmail == user->email;
}

} // namespace

InvoiceTabState InvoiceTabState::fromMap(const Json &map) {
    return {.draft = InvoiceDraft::fromMap(map), .isTyped = true};
}
JsonObject InvoiceTabState::toMap() const { return draft.toMap(); }

InvoiceTabNotifier::InvoiceTabNotifier(Ref &ref, QString tour)
    : Notifier(ref, {}), userId(ref.watch(signedInUserIdProvider)), tourId(std::move(tour)) {
    const UnsavedWork &unsaved = ref.notifier(unsavedWorkProvider);
    waiting = unsaved.find<InvoiceTabState>("waiting invoice/" + tourId);
    const auto written = unsaved.find<InvoiceTabState>("invoice/" + tourId);
    setState(written ? *written : waiting ? *std::exchange(waiting, {}) : InvoiceTabState{.draft = freshDraft()});
}

InvoiceDraft InvoiceTabNotifier::freshDraft() const {
    const auto user = scope.read(signedInUserProvider);
    return newInvoice(user ? user->displayName : QString(), user ? user->email : QString(), usualPaymentDetails());
}

QString InvoiceTabNotifier::usualPaymentDetails() const {
    if (paymentDetails) return *paymentDetails;
    const auto user = scope.read(signedInUserProvider);
    Shared<Invoice> latest;
    for (const auto &each : openTour(scope, tourId).invoices)
        if (isFrom(user, *each) && !(latest && latest->invoiceDate.isAfter(each->invoiceDate))) latest = each;
    return latest ? latest->paymentDetails : QString();
}

void InvoiceTabNotifier::put(InvoiceTabState next) {
    setState(std::move(next));
    if (!mounted()) return;
    UnsavedWork &unsaved = scope.notifier(unsavedWorkProvider);
    unsaved.keep("invoice/" + tourId, state().isTyped ? Json(state().toMap()) : Json());
    unsaved.keep("waiting invoice/" + tourId, waiting ? Json(waiting->toMap()) : Json());
}

void InvoiceTabNotifier::type(const std::function<void(InvoiceDraft &)> &edit) {
    InvoiceTabState next = state();
    edit(next.draft);
    if (next.draft == state().draft) return; // it was only put there
    next.draft = followingAgain(std::move(next.draft), openTour(scope, tourId));
    const QString &payment = next.draft.details.paymentDetails;
    const auto &edited = next.draft.edited;
    const bool isOwn = !edited || isFrom(scope.read(signedInUserProvider), *edited);
    if (isOwn && payment != state().draft.details.paymentDetails) paymentDetails = payment;
    next.isTyped = true;
    next.error.clear();
    put(next);
}

void InvoiceTabNotifier::chooseRecipients(const QStringList &keys) {
    InvoiceTabState next = state();
    if (!next.isTyped && !next.draft.edited) next.draft = freshDraft(); // the user may have another name by now
    next.draft = withRecipients(std::move(next.draft), keys, openTour(scope, tourId));
    next.error.clear();
    put(next);
}

void InvoiceTabNotifier::followFees(const Tour &tour) {
    if (waiting) waiting->draft = withLatestFee(std::move(waiting->draft), tour);
    InvoiceTabState next = state();
    next.draft = withLatestFee(std::move(next.draft), tour);
    if (!next.isTyped && !next.draft.edited) next.draft.details.paymentDetails = usualPaymentDetails();
    const ShowPrices before = std::exchange(prices, pricesOf(tour));
    if (prices != before) next.error.clear(); // it may have told that one is missing
    if (next != state()) put(next);
}

void InvoiceTabNotifier::startEditingInvoice(const Invoice &invoice) {
    if (state().isTyped && !state().draft.edited) waiting = state();
    put({.draft = editedInvoice(invoice, openTour(scope, tourId))});
}

void InvoiceTabNotifier::startNewInvoice() {
    put(waiting ? *std::exchange(waiting, {}) : InvoiceTabState{.draft = freshDraft()});
}

Task<InvoiceReport> InvoiceTabNotifier::generateInvoices() {
    if (state().isGenerating) co_return InvoiceReport{.problem = "This is being saved already."};
    InvoiceTabState busy = state();
    busy.isGenerating = true;
    busy.error.clear();
    put(busy);

    const auto report = std::make_shared<InvoiceReport>();
    const DateTime now = scope.read(clockProvider)->now();
    const TourOutcome outcome = co_await outcomeOf(
        scope.read(tourRepositoryProvider)->change(userId, tourId, [=, draft = busy.draft](Tour latest) {
            auto written = withInvoices(std::move(latest), draft, now);
            *report = written.report;
            return written.tour;
        }));
    if (!outcome) *report = {.left = busy.draft.recipients, .problem = outcome.problem};
    if (busy.draft.edited && isChanged(busy.draft) && report->isComplete()) {
        saved.removeIf(
            [key = keyOf(*busy.draft.edited)](const SavedChanges &each) { return keyOf(*each.draft.edited) == key; });
        saved.append({busy.draft, now});
    }
    finish(*report, outcome.tour);
    co_return *report;
}

void InvoiceTabNotifier::finish(const InvoiceReport &report, const Shared<Tour> &tour) {
    if (report.isComplete()) return startNewInvoice();
    InvoiceTabState next = state();
    next.isGenerating = false;
    next.error = report.summary();
    if (!report.made.isEmpty()) next.draft.details.invoiceNumber.clear(); // it is in use now
    if (tour && !next.draft.edited) next.draft = withRecipients(std::move(next.draft), report.left, *tour);
    put(next);
}

QString InvoiceTabNotifier::takeBackLostChanges(const Tour &tour) {
    for (qsizetype i = 0; i < saved.size() && !(state().isTyped && waiting); ++i) {
        SavedChanges &changes = saved[i];
        const Shared<Invoice> known = changes.draft.edited, stored = paperIn(tour.invoices, keyOf(*known));
        const bool isThere = stored && stored->timestamp == changes.time;
        changes.haveArrived |= isThere;
        const bool isRaised = stored && stored->timestamp == known->timestamp && statusOf(*stored) > statusOf(*known);
        if (isThere || (!isRaised && !changes.haveArrived)) continue;
        InvoiceTabState lost{.draft = saved.takeAt(i--).draft, .isTyped = true};
        if (!isRaised) continue; // somebody has written on, or deleted it
        lost.draft.edited = stored;
        if (state().isTyped) waiting = lost;
        put(state().isTyped ? state() : lost);
        return stored->invoiceNumber;
    }
    return {};
}
