#include "features/contracts/providers/contract_draft_notifier.h"

#include "core/values/fields.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/work/providers/unsaved_work.h"

QString ContractDraft::shownRecipient() const { return recipients.isEmpty() ? QString() : recipients.last(); }

ContractOrder ContractDraft::order() const {
    return {.document = document.value_or(ContractTemplate()),
            .category = category,
            .form = form,
            .recipients = recipients,
            .mayNameOthers = !warning.isEmpty()};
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
    ContractDraft next{.recipients = keys, .form = state().form};
    const FieldTexts typed = keys.isEmpty() ? FieldTexts() : next.form.ofRecipients.take(QString());
    if (!typed.isEmpty()) next.form.ofRecipients[keys.first()].insert(typed); // for the first one who is chosen
    put(std::move(next));
}

void ContractDraftNotifier::choose(const QString &category, const QString &subCategory,
                                   const std::optional<ContractTemplate> &document) {
    ContractDraft next = state();
    if (document && document != next.document) next.form = withoutEmptied(next.form);
    if (document != next.document) next.warning.clear();
    next.category = category;
    next.subCategory = subCategory;
    next.document = document;
    put(std::move(next));
}

void ContractDraftNotifier::type(const QString &key, const QString &text) {
    ContractDraft next = state();
    const auto fields = next.document ? next.document->fields : QList<ContractField>();
    const auto found = std::ranges::find(fields, key, &ContractField::key);
    const ContractField field = found == fields.end() ? ContractField{.key = key} : *found;
    const auto tour = scope.read(tourProvider(tourId)).value();
    const auto known = [&] { return textsFor(recipientWithKey(*tour, next.shownRecipient()), {field}, {}, *tour); };
    const bool isKnown = tour && text == known()[key];
    next.form = withTyped(next.form, field, next.shownRecipient(), isKnown ? std::nullopt : std::optional(text));
    if (next.form.texts != state().form.texts) next.warning.clear();
    put(std::move(next));
}

// Nobody gets a second one because the program ended, or the user signed out, before the others had theirs.
Task<ContractReport> ContractDraftNotifier::generate() {
    const auto unsaved = std::static_pointer_cast<UnsavedWork>(scope.notifier(unsavedWorkProvider).shared_from_this());
    const auto keepOthers = [unsaved, form = "contract/" + tourId, left = state()](const QString &made) mutable {
        left.recipients.removeOne(made);
        const bool isWorthIt = !left.recipients.isEmpty() && holdsTypedText(left.form);
        unsaved->keep(form, isWorthIt ? Json(left.toMap()) : Json());
    };
    const ContractReport report =
        co_await scope.notifier(contractGeneratorProvider(tourId)).generate(state().order(), keepOthers);
    ContractDraft next = report.isComplete() ? ContractDraft() : state();
    next.recipients = report.left; // they can be tried again
    if (report.namesOthers) next.warning = report.problem;
    put(std::move(next));
    co_return report;
}
