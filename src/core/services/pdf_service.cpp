#include "core/services/pdf_service.h"

#include "core/async/on_worker.h"
#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/services/invoice_pages.h"
#include "core/services/text_pages.h"
#include "core/services/tour_plan_pages.h"
#include "core/utils/file_name.h"
#include "core/values/picture.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/tour.h"

#include <QFile>

namespace {

const DateFormat inFileNames("yyyy-MM-dd");
constexpr int largestSide = 4096; // of a picture, in pixels

QImage signaturePicture(const std::optional<QString> &signature) {
    if (!signature || signature->isEmpty()) return {};
    if (signature->startsWith("data:")) return readPicture(pictureInAddress(*signature), largestSide);
    QFile file(*signature);
    if (file.open(QIODevice::ReadOnly)) return readPicture(file.readAll(), largestSide);
    debugPrint("Error loading signature image: " + file.errorString());
    return {};
}

QString tourPlanName(const Tour &tour, const DateTime &today) {
    return "Tour-Plan-" + fileNamePart(tour.name) + '-' + inFileNames(today) + ".pdf";
}

// The dialog has asked about the file that it was given; one that gets its ending afterwards must not be replaced.
QString withPdfEnding(const QString &path) {
    if (path.endsWith(".pdf")) return path;
    QString other = path + ".pdf";
    for (int i = 2; QFile::exists(other); ++i) other = QString("%1 (%2).pdf").arg(path).arg(i);
    return other;
}

} // namespace

QString PdfService::signerOf(const Tour &tour) {
    const QString agent = tour.bookingAgent.value_or(QString()).trimmed();
    return agent.isEmpty() ? tour.artist : agent;
}

Task<bool> PdfService::savePdf(QByteArray pdf, QString suggestedName) {
    const auto path =
        co_await needs.dialogs->save({.title = "Save PDF As...", .name = suggestedName, .extension = "pdf"});
    if (!path) co_return false;
    try {
        co_await onWorker([path = *path, pdf] { writeFileAtomically(withPdfEnding(path), pdf); });
    } catch (const FileError &failure) {
        debugPrint("Error saving PDF: " + QString::fromUtf8(failure.what()));
        throw;
    }
    co_return true;
}

// ---- Press releases and legal documents ----

Task<QByteArray> PdfService::generatePressReleaseBytes(Shared<Tour> tour, QString text) {
    return onWorker(
        [=] { return pdfOf(pressReleasePages("PRESS RELEASE: " + tour->artist + " - " + tour->name, text)); },
        painters());
}

Task<bool> PdfService::generateAndSavePressRelease(Shared<Tour> tour, QString text) {
    const QString name =
        "Press-Release-" + fileNamePart(tour->artist, "") + '-' + inFileNames(needs.clock->now()) + ".pdf";
    co_return co_await savePdf(co_await generatePressReleaseBytes(tour, text), name);
}

Task<PdfService::LegalPdf> PdfService::makeLegalPdf(Shared<Tour> tour, LegalDocument document) {
    const QString day = dateFormat(document.signedAt.value_or(needs.clock->now()));
    const auto draw = [=] {
        const QImage picture = signaturePicture(document.signature);
        const QString signer = document.signer.isEmpty() ? signerOf(*tour) : document.signer;
        const Signature signature{picture, signer, day};
        const auto pages = legalDocumentPages(document.name, document.text,
                                              picture.isNull() ? std::nullopt : std::optional(signature));
        return LegalPdf{pdfOf(pages), !picture.isNull()};
    };
    return onWorker(draw, painters());
}

Task<QByteArray> PdfService::generateLegalDocumentBytes(Shared<Tour> tour, LegalDocument document) {
    const LegalPdf made = co_await makeLegalPdf(tour, document);
    co_return made.content;
}

Task<bool> PdfService::generateAndSaveLegalDocument(Shared<Tour> tour, LegalDocument document) {
    const LegalPdf made = co_await makeLegalPdf(tour, document);
    constexpr int half = 100; // bytes
    const QString name = fileNamePart(document.name, "_", half) + '-' + fileNamePart(tour->name, "_", half) +
                         (made.isSigned ? "_SIGNED" : "");
    co_return co_await savePdf(made.content, QString(name).replace(' ', '_') + ".pdf");
}

Task<bool> PdfService::isSignatureReadable(QString signature) {
    const QImage picture = co_await readSignature(signature);
    co_return !picture.isNull();
}

Task<QImage> PdfService::readSignature(QString signature) {
    return onWorker([=] { return signaturePicture(signature); }, painters());
}

// ---- Tour plans ----

Task<TypesetDocument> PdfService::buildTourPlanDocument(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage) {
    return onWorker(
        [=, format = dateFormat] { return tourPlanPages(*tour, *plan, readPicture(mapImage, largestSide), format); });
}

Task<QByteArray> PdfService::generateTourPlanBytes(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage) {
    const TypesetDocument document = co_await buildTourPlanDocument(tour, plan, mapImage);
    co_return co_await onWorker([document] { return pdfOf(document); });
}

Task<bool> PdfService::generateAndSaveTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage) {
    const QByteArray pdf = co_await generateTourPlanBytes(tour, plan, mapImage);
    co_return co_await savePdf(pdf, tourPlanName(*tour, needs.clock->now()));
}

Task<bool> PdfService::printTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage) {
    debugPrint("PdfService: printTourPlan called");
    try {
        debugPrint("PdfService: Building generated PDF document...");
        const TypesetDocument document = co_await buildTourPlanDocument(tour, plan, mapImage);
        debugPrint("PdfService: PDF document built successfully.");
        debugPrint("PdfService: Saving PDF to bytes for layout...");
        const QByteArray pdf = co_await onWorker([document] { return pdfOf(document); });
        debugPrint("PdfService: Opening the print dialog...");
        const bool isPrinted = co_await needs.printing->print("Tour Plan - " + tour->name, pdf);
        debugPrint("PdfService: The print dialog is closed.");
        co_return isPrinted;
    } catch (const std::exception &failure) {
        debugPrint("PdfService: Error in printTourPlan: " + QString::fromUtf8(failure.what()));
        throw;
    }
}

Task<> PdfService::generateAndShareTourPlan(Shared<Tour> tour, Shared<TourPlan> plan, QByteArray mapImage) {
    const QString name = tourPlanName(*tour, needs.clock->now());
    try {
        const QByteArray pdf = co_await generateTourPlanBytes(tour, plan, mapImage);
        const QString path = co_await needs.outgoing->write(name, pdf);
        co_await needs.sharing->share({.text = "Here is the tour plan: " + name, .subject = name, .files = {path}});
    } catch (const std::exception &failure) {
        debugPrint("Error sharing tour plan PDF: " + QString::fromUtf8(failure.what()));
        throw;
    }
}

// ---- Invoices ----

Task<TypesetDocument> PdfService::buildInvoiceDocument(Shared<Invoice> invoice) {
    return onWorker([invoice, format = dateFormat] { return invoicePages(*invoice, format); });
}

Task<QByteArray> PdfService::generateInvoiceBytes(Shared<Invoice> invoice) {
    return onWorker([invoice, format = dateFormat] { return pdfOf(invoicePages(*invoice, format)); });
}

Task<bool> PdfService::generateAndSaveInvoice(Shared<Invoice> invoice) {
    const QString name = "Invoice-" + fileNamePart(invoice->toName) + '-' + inFileNames(invoice->invoiceDate) + ".pdf";
    co_return co_await savePdf(co_await generateInvoiceBytes(invoice), name);
}
