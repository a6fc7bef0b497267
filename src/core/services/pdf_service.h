#pragma once
// Sets the application's documents on pages and makes PDFs of them, on a worker.
//
//     const auto pdf = scope.read(pdfServiceProvider);
//     if (co_await pdf->generateAndSaveInvoice(invoice)) ...
//
// Whoever saves asks the user for the place: true when the file was written, false when he cancelled. What goes wrong
// is thrown, with a reason that the user can be told.
#include "core/async/clock.h"
#include "core/platform/file_dialogs.h"
#include "core/platform/outgoing_files.h"
#include "core/platform/printing.h"
#include "core/platform/sharing.h"
#include "core/typesetting/typeset_document.h"
#include "core/utils/date_format.h"
#include "core/values/records.h"

struct Invoice;
struct Tour;
struct TourPlan;

struct LegalDocument {
    QString name;
    QString text;                     // light markdown or HTML
    std::optional<QString> signature; // the path of a picture, or the picture itself as "data:image/..."
    std::optional<DateTime> signedAt; // today when nobody knows
    QString signer;                   // else signerOf() the tour
};

class PdfService : public std::enable_shared_from_this<PdfService> {
public:
    struct Needs {
        std::shared_ptr<Clock> clock;
        std::shared_ptr<FileDialogs> dialogs;
        std::shared_ptr<OutgoingFiles> outgoing;
        std::shared_ptr<Printing> printing;
        std::shared_ptr<Sharing> sharing;
    };
    PdfService(DateFormat dateFormat, Needs needs) : dateFormat(std::move(dateFormat)), needs(std::move(needs)) {}

    Task<QByteArray> generatePressReleaseBytes(Shared<Tour> tour, QString text);
    Task<bool> generateAndSavePressRelease(Shared<Tour> tour, QString text);

    static QString signerOf(const Tour &tour); // who stands below a contract's signature

    // A signature that can't be drawn is left out: ask isSignatureReadable() before, and tell the user.
    Task<QByteArray> generateLegalDocumentBytes(Shared<Tour> tour, LegalDocument document);
    Task<bool> generateAndSaveLegalDocument(Shared<Tour> tour, LegalDocument document);
    Task<bool> isSignatureReadable(QString signature);
    Task<QImage> readSignature(QString signature); // null when it can't be drawn

    Task<TypesetDocument> buildTourPlanDocument(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage = {});
    Task<bool> generateAndSaveTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage = {});
    Task<bool> printTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage = {}); // false: cancelled
    Task<> generateAndShareTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage = {});

    Task<TypesetDocument> buildInvoiceDocument(Shared<Invoice> invoice); // what a preview paints
    Task<QByteArray> generateInvoiceBytes(Shared<Invoice> invoice);
    Task<bool> generateAndSaveInvoice(Shared<Invoice> invoice);

private:
    struct LegalPdf {
        QByteArray content;
        bool isSigned;
    };
    Task<LegalPdf> makeLegalPdf(Shared<Tour> tour, LegalDocument document);
    Task<QByteArray> generateTourPlanBytes(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage);
    Task<bool> savePdf(QByteArray pdf, QString suggestedName);

    const DateFormat dateFormat;
    const Needs needs;
};
