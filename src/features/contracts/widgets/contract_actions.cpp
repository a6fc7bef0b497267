#include "features/contracts/widgets/contract_actions.h"

#include "core/async/clock.h"
#include "core/platform/outgoing_files.h"
#include "core/providers/pdf_service_provider.h"
#include "core/utils/file_name.h"
#include "features/contracts/domain/contract_list.h"
#include "features/contracts/domain/contract_mail.h"
#include "features/contracts/domain/contract_text.h"
#include "features/mail/domain/mail_template.h"
#include "features/mail/widgets/email_launcher.h"
#include "features/mail/widgets/many_mails.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/papers/widgets/document_viewer_dialog.h"
#include "features/papers/widgets/edit_document_dialog.h"
#include "features/papers/widgets/paper_status_chip.h"
#include "features/papers/widgets/signature_question.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/settings/providers/signature_provider.h"
#include "features/shared/widgets/confirmation_dialog.h"
#include "features/shared/widgets/question_dialog.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/presentation/tour_controls.h"
#include "features/tours/providers/tour_notifier.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

using Screen = QPointer<QWidget>;

struct OpenContract { // as the tour has it now
    Shared<Tour> tour;
    Shared<SavedDocument> contract;
    explicit operator bool() const { return contract != nullptr; }
};

OpenContract find(Scope &scope, const QString &tourId, const PaperKey &key) {
    const auto tour = scope.read(tourProvider(tourId)).value();
    return {tour, tour ? paperIn(tour->documents, key) : nullptr};
}

std::optional<QString> signatureFor(Scope &scope, const SavedDocument &contract) {
    const QString signature = scope.read(signatureProvider);
    return contract.isSigned && !signature.isEmpty() ? std::optional(signature) : std::nullopt;
}

LegalDocument legalDocument(Scope &scope, const SavedDocument &contract) {
    return {.name = contract.documentName,
            .text = contract.content,
            .signature = signatureFor(scope, contract),
            .signedAt = contract.signedAt};
}

// A signed contract never leaves without its signature unless the user wants it.
Task<bool> mayLeave(Scope &scope, Screen screen, Shared<SavedDocument> contract) {
    co_return !contract->isSigned || co_await askAboutSignature(scope, screen, signatureFor(scope, *contract));
}

Task<bool> save(Scope &scope, Screen screen, QString tourId, PaperKey key) {
    const OpenContract open = find(scope, tourId, key);
    if (!open || !co_await mayLeave(scope, screen, open.contract)) co_return false;
    co_return co_await scope.read(pdfServiceProvider)
        ->generateAndSaveLegalDocument(open.tour, legalDocument(scope, *open.contract));
}

Task<> saveAndTell(Scope &scope, Screen screen, QString tourId, PaperKey key) {
    if (co_await save(scope, screen, tourId, key))
        showSnackBar({.text = "Contract downloaded successfully.", .background = successColor, .context = screen});
}

// Its path, for a mail.
Task<QString> makeFile(Scope &scope, OpenContract open) {
    const QByteArray pdf = co_await scope.read(pdfServiceProvider)
                               ->generateLegalDocumentBytes(open.tour, legalDocument(scope, *open.contract));
    co_return co_await scope.read(outgoingFilesProvider)
        ->write(fileNamePart(open.contract->documentName) + ".pdf", pdf);
}

Task<EmailDraft> write(Scope &scope, OpenContract open) {
    const QString text = mailTemplate(EmailKind::Contract, *open.tour, scope.read(settingsProvider).data);
    co_return contractMail(*open.contract, *open.tour, text);
}

// One of many, at its turn.
OpenContract findUnissued(Scope &scope, const QString &tourId, const PaperKey &key) {
    const OpenContract open = find(scope, tourId, key);
    if (!open) throw std::runtime_error("This contract was deleted.");
    if (statusOf(*open.contract) != PaperStatus::Open) throw std::runtime_error("This contract was issued meanwhile.");
    return open;
}

void markMailed(SavedDocument &contract) {
    if (statusOf(contract) == PaperStatus::Open) // it may have been signed meanwhile
        contract.issuedStatus = storedWord(PaperStatus::Issued, DocumentKind::contract);
}

Task<bool> change(Scope &scope, Screen screen, QString tourId, TourNotifier::Change change) {
    return tellProblem(screen, scope.notifier(tourProvider(tourId)).change(std::move(change)));
}

Task<> tellNoSignature(Scope &scope, Screen screen, bool isReadOnly) {
    Question<bool> question{.icon = AppIcon::signature,
                            .iconColor = warningColor,
                            .title = "You haven't added a digital signature yet.",
                            .titleLook = {.weight = 700},
                            .gap = 12,
                            .text = "You can add your signature in Settings to use the Quick Sign feature.",
                            .buttons = {{"Close", false, {.kind = ButtonKind::text}}},
                            .dialog = {.title = "No Signature Available", .maxWidth = 400}};
    if (!isReadOnly) question.buttons.append({"Go to Settings", true, {.kind = ButtonKind::filled}, true});
    if ((co_await askQuestion(screen.data(), question)).value_or(false)) showSettings(scope);
}

} // namespace

Task<> previewContract(Scope &scope, QWidget *screen, QString tourId, PaperKey key) {
    const OpenContract open = find(scope, tourId, key);
    if (!open) co_return;
    const SavedDocument &contract = *open.contract;
    std::optional<ViewedSignature> signature;
    if (const auto picture = signatureFor(scope, contract))
        signature = {.picture = *picture, .signer = PdfService::signerOf(*open.tour), .signedAt = contract.signedAt};
    co_await showDocumentViewerDialog(
        scope, screen,
        {.title = contract.documentName,
         .text = contract.content,
         .signature = signature,
         .download = [&scope, screen = Screen(screen), tourId, key] { return save(scope, screen, tourId, key); }});
}

Task<> downloadContract(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    co_await tellFailure(screen, saveAndTell(scope, screen, tourId, key), "The contract could not be saved: ");
}

Task<> editContract(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const OpenContract open = find(scope, tourId, key);
    if (!open) co_return;
    const auto tour = TourNotifier::keep(scope, tourId); // another one may be open when the user saves
    if (hasSignature(*open.contract) &&
        !co_await showConfirmationDialog(screen, "Edit Signed Document?",
                                         "\"" + open.contract->documentName +
                                             "\" is signed. When you change its text, the signature is taken off.",
                                         "Edit"))
        co_return;
    const EditedDocument edited{.title = "Edit Document",
                                .name = open.contract->documentName,
                                .text = open.contract->content,
                                .variables = placeholdersIn(open.contract->content),
                                .placeholder = "Write your document content here...",
                                .form = "contract text/" + tourId + '/' + key.id};
    const auto text = co_await editDocument(scope, screen, edited);
    if (!text) co_return;
    const auto isAsItWas = std::make_shared<bool>();
    const auto storing = tour->change([edited = open.contract, text = *text, key, isAsItWas](Tour latest) {
        const auto stored = paperIn(latest.documents, key);
        *isAsItWas = stored && stored->content == edited->content && hasSignature(*stored) == hasSignature(*edited);
        return withContractText(std::move(latest), *edited, text);
    });
    const bool isStored = co_await tellProblem(screen, keepUntilStored(scope, edited.form, storing));
    if (isStored && !*isAsItWas)
        showSnackBar({.text = "This contract was changed elsewhere meanwhile. Please read it once more.",
                      .background = warningColor,
                      .duration = std::chrono::seconds(8),
                      .context = screen});
}

Task<> signContract(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const QString signature = scope.read(signatureProvider);
    if (signature.isEmpty() || !co_await scope.read(pdfServiceProvider)->isSignatureReadable(signature)) {
        if (screen) co_await tellNoSignature(scope, screen, scope.read(tourRightsProvider(tourId)).isReadOnly);
        co_return;
    }
    const DateTime now = scope.read(clockProvider)->now();
    const auto sign = [now](SavedDocument &contract) { setSigned(contract, now); };
    if (co_await change(scope, screen, tourId,
                        [key, sign](Tour tour) { return withContract(std::move(tour), key, sign); }))
        showSnackBar({.text = "Document marked as signed!", .background = successColor, .context = screen});
}

Task<> emailContract(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    const OpenContract open = find(scope, tourId, key);
    if (!open || !co_await mayLeave(scope, screen, open.contract) || !screen) co_return;
    const Sent sent = co_await launchEmail(
        scope, screen, co_await write(scope, open),
        {.documentType = open.contract->documentName,
         .isRequired = true,
         .makeDocument = [&scope, open] { return makeFile(scope, open); },
         .saveDocument = [&scope, screen, tourId, key] { return save(scope, screen, tourId, key); }});
    if (sent == Sent::No || !screen) co_return;
    if (sent == Sent::Yes)
        showSnackBar({.text = "Email has been sent successfully!", .background = successColor, .context = screen});
    co_await askForPaperStatus(scope, screen, tourId, key, open.contract->documentName);
}

Task<> deleteContract(Scope &scope, QWidget *context, QString tourId, PaperKey key) {
    const Screen screen = context;
    if (co_await showConfirmationDialog(screen, "Delete Document?",
                                        "Are you sure you want to delete this document? This action cannot be undone.",
                                        "Delete", {.isDestructive = true}))
        co_await change(scope, screen, tourId, [key](Tour tour) { return withoutPaper(std::move(tour), key); });
}

// ---- all at once ----

Task<> emailAllContracts(Scope &scope, QWidget *context, QString tourId) {
    const Screen screen = context;
    const QString provider = co_await providerForMany(scope, screen, tourId, "Bulk contracts are");
    const auto tour = scope.read(tourProvider(tourId)).value();
    if (provider.isEmpty() || !screen || !tour) co_return;
    QHash<QString, PaperKey> keys; // by what the mails call them
    QList<MailItem> items;
    bool isAnySigned = false;
    for (const auto &contract : mailableContracts(*tour)) {
        const QString name = QString::number(items.size());
        keys.insert(name, keyOf(*contract));
        items.append({name, contract->clientName.value_or(QString()), contract->documentName});
        isAnySigned = isAnySigned || contract->isSigned;
    }
    if (items.isEmpty())
        co_return showSnackBar({.text = "No unissued contracts with valid emails found.", .context = screen});
    const ManyMailsQuestion question{.title = "Email All Contracts?",
                                     .found = "unissued contracts with valid emails",
                                     .document = "contract PDF",
                                     .recipient = "client"};
    if (!co_await confirmMany(screen, provider, items.size(), question) || !screen) co_return;
    const QString signature = scope.read(signatureProvider);
    if (isAnySigned &&
        !co_await askAboutSignature(scope, screen, signature.isEmpty() ? std::nullopt : std::optional(signature)))
        co_return;
    if (!screen) co_return;

    const auto unissued = [&scope, tourId, keys](const QString &name) {
        return findUnissued(scope, tourId, keys[name]);
    };
    co_await sendMany(scope, screen, provider,
                      {.tourId = tourId,
                       .items = items,
                       .write = [&scope, unissued](const QString &name) { return write(scope, unissued(name)); },
                       .record = changeWhenSent(scope, tourId,
                                                [keys](Tour tour, const QStringList &names) {
                                                    for (const QString &name : names)
                                                        tour = withContract(std::move(tour), keys[name], &markMailed);
                                                    return tour;
                                                }),
                       .makeFile = [&scope, unissued](const QString &name) { return makeFile(scope, unissued(name)); },
                       .title = "Sending Contracts",
                       .document = "Contract"});
}
