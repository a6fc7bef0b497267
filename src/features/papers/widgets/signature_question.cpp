#include "features/papers/widgets/signature_question.h"

#include "core/utils/formatters.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/papers/providers/own_signatures.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/question_dialog.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/saved_document.h"

#include <QPointer>

namespace {

using Contracts = QList<Shared<SavedDocument>>;

QString namesOf(const Contracts &contracts) { // "Deal" for Hall, "Deal" for Barn and 3 others
    constexpr qsizetype most = 3;
    QStringList names;
    for (const auto &each : contracts.first(std::min(most, contracts.size()))) names << nameWithClient(*each);
    if (contracts.size() > most) names << QString("%1 others").arg(contracts.size() - most);
    return inOneLine(names);
}

// Over the tour, so that who leaves them is back at his contract.
void openSignatureSettings(Scope &scope, const QWidget *screen) {
    if (screen) CustomAppDialog::closeOpenedFrom(screen); // he may have been reading it
    scope.write(firstSettingsCategoryProvider, SettingsCategory::preferences);
    scope.write(settingsScreenVisibleProvider, true);
}

Task<bool> ask(Scope &scope, QPointer<QWidget> screen, MailingQuestion wanted, bool lacksPicture) {
    enum Answer { Leave, Draw, GoOn };
    const QSize padding(14, 12);
    Question<Answer> question{
        .icon = AppIcon::signature,
        .iconColor = warningColor,
        .title = wanted.title,
        .titleLook = {.role = TextRole::titleLarge, .weight = 700},
        .gap = 12,
        .text = wanted.text,
        .buttons = {{"Cancel", Leave, plainAnswer(padding)}, {wanted.answer, GoOn, plainAnswer(padding)}},
        .dialog = {.maxWidth = 480}};
    if (lacksPicture) question.buttons.append({"Go to Settings", Draw, positiveAnswer(padding), true});
    const Answer answer = (co_await askQuestion(screen, question)).value_or(Leave);
    if (answer == Draw) openSignatureSettings(scope, screen);
    co_return answer == GoOn;
}

struct MissingSignatures {
    QString text; // empty when there are none
    bool lacksPicture = false;
};

Task<MissingSignatures> missingSignatures(Scope &scope, QString tourId, Contracts contracts) {
    const SignedContracts known = ownSignatures(scope);
    QHash<Signatory, Contracts> by;
    for (const auto &each : contracts) by[signatoryOf(*each, tourId, known)] << each;
    const Contracts own = by[Signatory::User], others = by[Signatory::Others], changed = by[Signatory::OthersSinceThen];

    QStringList problems;
    const QString problem = own.isEmpty() ? QString() : co_await signatureProblem(scope);
    if (!problem.isEmpty()) problems << problem;
    if (!others.isEmpty())
        problems << "As far as this computer knows, only somebody else has signed " + namesOf(others) + '.';
    if (!changed.isEmpty())
        problems << "The text of " + namesOf(changed) +
                        " was changed after you had signed it, and only somebody else has signed it since.";
    if (problems.isEmpty()) co_return MissingSignatures{};
    const bool isOne = others.size() + changed.size() + (problem.isEmpty() ? 0 : own.size()) == 1;
    problems << QString("If you go on, %1 will look unsigned.").arg(isOne ? "the document" : "these documents");
    co_return MissingSignatures{problems.join("\n\n"), !problem.isEmpty()};
}

} // namespace

Task<bool> askAboutSignatures(Scope &scope, QWidget *context, QString tourId, QList<Shared<SavedDocument>> contracts) {
    return askBeforeMailing(scope, context, tourId, contracts, {});
}

Task<bool> askBeforeMailing(Scope &scope, QWidget *context, QString tourId, QList<Shared<SavedDocument>> contracts,
                            MailingQuestion question) {
    const QPointer<QWidget> screen = context;
    const auto [missing, lacksPicture] = co_await missingSignatures(scope, tourId, contracts);
    const auto &[text, title, answer] = question;
    if (missing.isEmpty() && text.isEmpty()) co_return true;
    if (!screen) co_return false;
    if (missing.isEmpty())
        co_return co_await showConfirmationDialog(screen, title, text, answer, {.leavesHouse = true});
    const MailingQuestion both = text.isEmpty() ? MailingQuestion{missing, "Signature Missing", "Continue Unsigned"}
                                                : MailingQuestion{text + "\n\n" + missing, title, answer};
    co_return co_await ask(scope, screen, both, lacksPicture);
}
