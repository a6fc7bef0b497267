#include "features/contracts/providers/contract_draft_notifier.h"

#include "core/values/fields.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/work/providers/unsaved_work.h"

ContractOrder ContractDraft::order() const {
    return {.document = document.value_or(ContractTemplate()),
            .category = category,
            .form = form,
            .recipients = recipients};
}

ContractDraft ContractDraft::fromMap(const Json &map) {
    ContractDraft draft{.recipients = as::readEach<as::strictText>(map[u"recipients"].list()),
                        .category = map[u"category"].toString(),
                        .subCategory = map[u"subCategory"].toString(),
                        .form = ContractForm::fromMap(map[u"form"])};
    if (map[u"document"].isMap()) draft.document = ContractTemplate::fromMap(map[u"document"]);
    return draft;
}

JsonObject ContractDraft::toMap() const {
    return {{"recipients", recipients},
            {"category", category},
            {"subCategory", subCategory},
            {"document", document ? Json(document->toMap()) : Json()},
            {"form", form.toMap()}};
}

ContractDraftNotifier::ContractDraftNotifier(Ref &ref, QString tour) : Notifier(ref, {}), tourId(std::move(tour)) {
    ref.watch(signedInUserIdProvider);
    setState(ref.notifier(unsavedWorkProvider).find<ContractDraft>("contract/" + tourId).value_or(ContractDraft()));
}

void ContractDraftNotifier::put(ContractDraft next) {
    setState(std::move(next));
    const Json unsaved = holdsTypedText(state().form) ? Json(state().toMap()) : Json();
    if (mounted()) scope.notifier(unsavedWorkProvider).keep("contract/" + tourId, unsaved);
}

void ContractDraftNotifier::discard() { put({}); }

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
