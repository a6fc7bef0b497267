#include "features/contracts/providers/contract_generator.h"

#include "core/async/clock.h"
#include "core/providers/api_service_provider.h"
#include "core/services/text_api.h"
#include "core/utils/formatters.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/contracts/domain/contract_text.h"
#include "features/contracts/domain/others_details.h"
#include "features/papers/domain/tour_papers.h"
#include "features/tours/providers/tour_outcome.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

struct NotMade : std::runtime_error {
    explicit NotMade(const QString &why) : std::runtime_error(why.toStdString()) {}
};
struct NamesOthers : NotMade {
    using NotMade::NotMade;
};

// The form shows the last recipient. The others' contracts are made unseen.
void checkUnseen(const ContractOrder &order, const Recipient &recipient, const Tour &tour) {
    const auto &fields = order.document.fields;
    if (order.mayNameOthers || recipient.key() == order.recipients.last() ||
        othersDetails(order.form, fields, {recipient}, tour).isEmpty())
        return;
    Recipients unseen;
    for (const QString &key : order.recipients.first(order.recipients.size() - 1))
        if (const auto each = recipientWithKey(tour, key)) unseen << *each;
    throw NamesOthers(othersDetails(order.form, fields, unseen, tour) +
                      ". Press again if that is right for the others, too.");
}

SavedDocument contractFor(const ContractOrder &order, const Recipient &recipient, JsonObject values, Instant now) {
    const auto orNone = [](const QString &text) { return text.isEmpty() ? std::nullopt : std::optional(text); };
    return {.id = now.milliseconds(),
            .documentName = order.document.name,
            .category = order.category,
            .createdAt = DateTime(now),
            .formData = std::move(values),
            .clientId = orNone(recipient.id),
            .clientName = orNone(recipient.name),
            .clientType = recipient.type};
}

Task<QString> written(Scope &scope, QString file, JsonObject values, std::stop_token stop) {
    QString text;
    try {
        text = co_await scope.read(apiProvider<TextApi>)->generateDocumentFromTemplate(values, file, stop);
    } catch (const std::exception &failure) {
        throw NotMade("The web service could not write it: " + QString::fromUtf8(failure.what()));
    }
    if (text.trimmed().isEmpty()) throw NotMade("Failed to generate document from template.");
    co_return text;
}

} // namespace

QString ContractReport::summary() const {
    const QString count = QString("Generated %1 of %2").arg(made).arg(counted(made + left.size(), "document"));
    if (isComplete()) return count + " successfully.";
    return problem.isEmpty() ? count + "." : count + ". " + problem;
}

bool isRepeated(const ContractOrder &order, const std::optional<MadeContract> &last, const Tour &tour) {
    if (!last || order.recipients != QStringList(last->recipient) || order.document != last->document ||
        order.category != last->category || !paperIn(tour.documents, last->key))
        return false;
    const auto &fields = order.document.fields;
    const FieldTexts texts = textsFor(recipientWithKey(tour, last->recipient), fields, order.form, tour);
    return valuesOf(texts, fields) == last->values;
}

ContractGenerator::ContractGenerator(Ref &ref, QString tour) : Notifier(ref, {}), tourId(std::move(tour)) {
    ref.watch(lastSyncTimestampProvider);
}

Task<ContractReport> ContractGenerator::generate(ContractOrder order, OnMade onMade) {
    const int count = int(order.recipients.size());
    const auto progress = [count](int number) { return QString("Generating %1 of %2...").arg(number).arg(count); };
    const WorkRun run = scope.notifier(contractWorkProvider(tourId)).begin(progress(1), count);
    ContractReport report;
    QString whose; // the problem is
    for (const QString &recipient : order.recipients) {
        if (run.isStopped()) {
            report.left << recipient;
            continue;
        }
        const int done = report.made + int(report.left.size());
        run.tell(progress(done + 1), done, count);
        try {
            co_await make(order, recipient, run.stopToken());
            ++report.made;
            if (onMade) onMade(recipient);
        } catch (const std::exception &failure) {
            if (report.problem.isEmpty() && !run.isStopped()) {
                report.problem = QString::fromUtf8(failure.what());
                report.namesOthers = dynamic_cast<const NamesOthers *>(&failure);
                whose = recipient;
            }
            report.left << recipient;
        }
    }
    if (report.left.removeOne(whose)) report.left << whose; // the form shows the last one
    co_return report;
}

Task<> ContractGenerator::make(ContractOrder order, QString key, std::stop_token stop) {
    const QString userId = scope.read(signedInUserIdProvider);
    const auto repository = scope.read(tourRepositoryProvider);
    const auto tour = co_await repository->getTour(userId, tourId);
    const auto recipient = tour ? recipientWithKey(*tour, key) : std::nullopt;
    if (!recipient) throw NotMade("A recipient is no longer among those of the tour.");
    checkUnseen(order, *recipient, *tour);
    const auto &fields = order.document.fields;
    const FieldTexts texts = textsFor(recipient, fields, order.form, *tour);
    if (const QStringList missing = missingFields(texts, fields); !missing.isEmpty())
        throw NotMade(recipient->name + ": \"" + missing.first() + "\" is empty.");

    SavedDocument contract =
        contractFor(order, *recipient, valuesOf(texts, fields), scope.read(clockProvider)->instant());
    contract.content = order.document.isOwn() ? filledContract(order.document.content, contract.formData)
                                              : co_await written(scope, order.document.file, contract.formData, stop);
    const TourOutcome outcome = co_await outcomeOf(repository->change(
        userId, tourId, [contract](Tour latest) { return withNewContract(std::move(latest), contract); }));
    if (!outcome) throw NotMade(outcome.problem);
    setState(MadeContract{.key = keyOf(*outcome.tour->documents.last()),
                          .document = order.document,
                          .category = order.category,
                          .recipient = recipient->key(),
                          .values = contract.formData});
}
