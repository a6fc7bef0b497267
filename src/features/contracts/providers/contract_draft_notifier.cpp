#include "features/contracts/providers/contract_draft_notifier.h"

#include "features/auth/providers/auth_state_notifier.h"
#include "features/shared/providers/forms_with_input.h"
#include "features/tours/providers/tour_notifier.h"

ContractOrder ContractDraft::order() const {
    return {.document = document.value_or(ContractTemplate()),
            .category = category,
            .form = form,
            .recipients = recipients};
}

ContractDraftNotifier::ContractDraftNotifier(Ref &ref, QString tour) : Notifier(ref, {}), tourId(std::move(tour)) {
    ref.watch(signedInUserIdProvider); // another user begins with nothing
}

void ContractDraftNotifier::started() { put(state()); }

void ContractDraftNotifier::put(ContractDraft next) {
    setState(std::move(next));
    if (mounted()) noteInput(scope, "contract/" + tourId, holdsTypedText(state().form));
}

void ContractDraftNotifier::chooseRecipients(const QStringList &keys) {
    put({.recipients = keys, .form = state().form});
}

void ContractDraftNotifier::choose(const QString &category, const QString &subCategory,
                                   const std::optional<ContractTemplate> &document) {
    ContractDraft next = state();
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (document && document != next.document && tour) {
        const auto last = next.recipients.isEmpty() ? std::nullopt : recipientWithKey(*tour, next.recipients.last());
        next.form = prefilledForm(withEmptiedFilled(next.form), document->fields, last.value_or(Recipient()), *tour);
    }
    next.category = category;
    next.subCategory = subCategory;
    next.document = document;
    put(std::move(next));
}

void ContractDraftNotifier::type(const QString &field, const QString &text) {
    ContractDraft next = state();
    next.form.texts[field] = text;
    put(std::move(next));
}

Task<ContractReport> ContractDraftNotifier::generate() {
    const ContractReport report = co_await scope.notifier(contractGeneratorProvider(tourId)).generate(state().order());
    ContractDraft next = report.isComplete() ? ContractDraft() : state();
    next.recipients = report.left; // they can be tried again
    put(std::move(next));
    co_return report;
}
