#include "core/services/pdf_service.h"

#include "core/platform/platform_error.h"

#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/show_schedule.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue.h"
#include "support/fake_clock.h"
#include "support/fake_platform.h"
#include "support/paper.h"
#include "support/run_loop.h"

#include <QBuffer>
#include <QDir>
#include <QPainter>
#include <QRegularExpression>
#include <QSemaphore>
#include <QThreadPool>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::Not;

namespace {

const QColor ink(0xFF1565C0);

QByteArray png(QSize size, const QColor &color) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(color);
    QBuffer file;
    image.save(&file, "PNG");
    return file.data();
}

bool isAbout(const QColor &color, const QColor &wanted) {
    return std::abs(color.red() - wanted.red()) + std::abs(color.green() - wanted.green()) +
               std::abs(color.blue() - wanted.blue()) <
           8;
}

class PdfServiceTest : public testing::Test {
protected:
    Scope scope;
    FakePlatform machine{scope};
    const std::shared_ptr<PdfService> service = std::make_shared<PdfService>(
        DateFormat("d MMMM yyyy"),
        PdfService::Needs{.clock = std::make_shared<FakeClock>(DateTime(QDate(2026, 3, 1), QTime(12, 0))),
                          .dialogs = machine.fileDialogs,
                          .outgoing = scope.read(outgoingFilesProvider),
                          .printing = machine.printing,
                          .sharing = machine.sharing});
    Tour tour{.name = "Spring/Summer: Live", .artist = "AC/DC?"};

    QString suggested(const Task<bool> &saving) const {
        EXPECT_FALSE(resultOf(saving)) << "the dialog was cancelled";
        return machine.fileDialogs->saves.last().name;
    }
};

std::string text(const QByteArray &pdf) { return textOf(pdf).toStdString(); }

// ---- Press releases and contracts ----

// A drawing in a text may take for ever. Files wait for the threads of the pool, and so does the end of the program.
TEST_F(PdfServiceTest, TextsFromOutsideAreDrawnByThreadsThatNobodyWaitsFor) {
    QSemaphore end;
    QThreadPool &pool = *QThreadPool::globalInstance();
    for (int i = 0; i < pool.maxThreadCount(); ++i) pool.start([&end] { end.acquire(); });
    const LegalDocument contract{.name = "Contract", .text = "Loud"};
    EXPECT_THAT(text(resultOf(service->generateLegalDocumentBytes(shared(tour), contract))), HasSubstr("Loud"));
    EXPECT_THAT(text(resultOf(service->generatePressReleaseBytes(shared(tour), "Loud"))), HasSubstr("Loud"));
    end.release(pool.maxThreadCount());
    pool.waitForDone();
}

TEST_F(PdfServiceTest, APressReleaseIsItsTextBelowATitle) {
    const QString release = "**Headline:** \"Loud\" \u2013 and back\n\nLeeds. They are *here* to stay. " +
                            QString("The band plays all night long. ").repeated(30) + "\n\n- Tickets\n- Merch";
    const QByteArray pdf = resultOf(service->generatePressReleaseBytes(shared(tour), release));
    showPages("press-release", pdf);
    const std::string page = text(pdf);
    EXPECT_THAT(page, HasSubstr("PRESS RELEASE: AC/DC? - Spring/Summer: Live"));
    EXPECT_THAT(page, HasSubstr("\"Loud\" - and back"));
    EXPECT_THAT(page, HasSubstr("- Merch"));
    EXPECT_THAT(page, Not(HasSubstr("Headline")));
    EXPECT_EQ(pageOf(pdf).size(), QSize(595, 842));
    EXPECT_EQ(suggested(service->generateAndSavePressRelease(shared(tour), release)),
              "Press-Release-ACDC-2026-03-01.pdf");
}

TEST_F(PdfServiceTest, TabsKeepWordsApart) {
    const LegalDocument contract{.name = "Contract", .text = "Account\tIBAN SE00\n\nBank\tNord"};
    const QString page = textOf(resultOf(service->generateLegalDocumentBytes(shared(tour), contract)));
    EXPECT_TRUE(page.contains(QRegularExpression("Account\\s+IBAN SE00")) &&
                page.contains(QRegularExpression("Bank\\s+Nord")))
        << page.toStdString();
    Invoice invoice{.paymentDetails = "Account\tIBAN SE00"};
    EXPECT_TRUE(textOf(resultOf(service->generateInvoiceBytes(shared(invoice))))
                    .contains(QRegularExpression("Account\\s+IBAN SE00")));
}

TEST_F(PdfServiceTest, AProposedNameIsNeverLongerThanADiskTakes) {
    tour.name = tour.artist = QString("ä").repeated(300);
    const QString signature = "data:image/png;base64," + QString::fromLatin1(png({30, 10}, ink).toBase64());
    const LegalDocument contract{.name = QString("契").repeated(300), .text = "x", .signature = signature};
    const QString names[] = {suggested(service->generateAndSaveLegalDocument(shared(tour), contract)),
                             suggested(service->generateAndSavePressRelease(shared(tour), "x")),
                             suggested(service->generateAndSaveInvoice(shared(Invoice{.toName = tour.name})))};
    for (const QString &name : names) EXPECT_LE(name.toUtf8().size(), 255) << name;
    EXPECT_TRUE(names[0].endsWith("_SIGNED.pdf"));
}

TEST_F(PdfServiceTest, AContractShowsWhoSignedItAndWhen) {
    tour.bookingAgent = " ";
    const QString signature = machine.folders.documents + "/signature.png";
    QFile file(signature);
    QDir().mkpath(machine.folders.documents);
    ASSERT_TRUE(file.open(QIODevice::WriteOnly));
    file.write(png({300, 100}, ink));
    file.close();
    LegalDocument contract{.name = "Booking: Contract A",
                           .text = "## 1. The show\nHeadliner: The Larks\n\n## 2. The fee\n$500, **half** of it before",
                           .signature = signature,
                           .signedAt = DateTime(QDate(2026, 2, 14), QTime(9, 0))};
    const QByteArray pdf = resultOf(service->generateLegalDocumentBytes(shared(tour), contract));
    showPages("contract", pdf);
    for (const char *part : {"Headliner: The Larks", "DIGITALLY SIGNED BY:", "AC/DC?", "14 February 2026"})
        EXPECT_THAT(text(pdf), HasSubstr(part));
    const QImage page = pageOf(pdf);
    int inked = 0;
    for (int y = 0; y < page.height(); ++y) inked += isAbout(page.pixelColor(80, y), ink);
    EXPECT_NEAR(inked, 60, 2) << "the signature's height";
    EXPECT_EQ(suggested(service->generateAndSaveLegalDocument(shared(tour), contract)),
              "Booking__Contract_A-Spring_Summer__Live_SIGNED.pdf");

    contract.signature = "data:image/png;base64," + QString::fromLatin1(png({30, 10}, ink).toBase64());
    contract.signedAt.reset();
    EXPECT_THAT(text(resultOf(service->generateLegalDocumentBytes(shared(tour), contract))), HasSubstr("1 March 2026"));
    EXPECT_TRUE(resultOf(service->isSignatureReadable(*contract.signature)));

    contract.signature = signature + ".gone";
    EXPECT_FALSE(resultOf(service->isSignatureReadable(*contract.signature)));
    EXPECT_THAT(text(resultOf(service->generateLegalDocumentBytes(shared(tour), contract))), Not(HasSubstr("SIGNED")));
    EXPECT_EQ(suggested(service->generateAndSaveLegalDocument(shared(tour), contract)),
              "Booking__Contract_A-Spring_Summer__Live.pdf");
}

// ---- Tour plans ----

Shared<TourPlan> samplePlan() {
    const auto day = [](int number, ItineraryItem item) {
        item.day = number;
        item.date = DateTime(QDate(2026, 4, number), QTime());
        return shared(std::move(item));
    };
    return shared(
        TourPlan{.rationale = "Four cities, no long drive. " + QString("The route follows the coast. ").repeated(12),
                 .itinerary = {
                     day(1, {.activity = "Travel Day",
                             .locationName = "Berlin",
                             .summary = "By train",
                             .notes = "Bring \u201Cpapers\u201D"}),
                     day(2, {.activity = "Show Day",
                             .venueName = "Astra",
                             .locationName = "Berlin",
                             .summary = "unseen",
                             .confirmed = true}),
                     day(3, {.activity = "Show Day",
                             .venueName = "Unknown Hall",
                             .locationName = "Berlin",
                             .summary = "No times yet"}),
                     day(4, {.activity = "Day Off", .locationName = "Hamburg"}),
                 }});
}

Shared<Venue> sampleVenue() {
    return shared(Venue{.venueName = "astra ",
                        .location = "Berlin",
                        .confirmedSchedule = shared(ShowSchedule{.doorsTime = "20:00",
                                                                 .curfewTime = "23:00",
                                                                 .venueContactName = "Jo",
                                                                 .productionContactPhone = "0171",
                                                                 .parkingInfo = "Behind the hall",
                                                                 .technicalNotes = "32 A"})});
}

TEST_F(PdfServiceTest, ATourPlanTellsEachDay) {
    tour.tourManager = "Ann";
    tour.bookingAgent = "Bo";
    tour.savedVenues = {sampleVenue()};
    const QByteArray pdf = [&] {
        const TypesetDocument document =
            resultOf(service->buildTourPlanDocument(shared(tour), samplePlan(), png({800, 400}, ink)));
        return pdfOf(document);
    }();
    showPages("tour-plan", pdf);
    for (const char *part :
         {"Manager: Ann | Agent: Bo", "Tour Summary", "1 April 2026", "By train", "Item Note: Bring \"papers\"",
          "CONFIRMED", "Doors: 20:00 | Curfew: 23:00", "Contacts: Venue: Jo | Ph: 0171", "Parking: Behind the hall",
          "Tech: 32 A", "Unknown Hall", "No times yet", "Hamburg"})
        EXPECT_THAT(text(pdf), HasSubstr(part));
    EXPECT_THAT(text(pdf), Not(HasSubstr("unseen")));
    const QImage first = pageOf(pdf);
    EXPECT_EQ(first.size(), QSize(842, 595));
    EXPECT_TRUE(isAbout(first.pixelColor(421, 250), ink)) << "the map";
}

TEST_F(PdfServiceTest, AConfirmedDaysLongActivityIsThereInFull) {
    const auto day =
        shared(ItineraryItem{.day = 1, .activity = QString("Radio, then lunch. ").repeated(15), .confirmed = true});
    const TypesetDocument document =
        resultOf(service->buildTourPlanDocument(shared(tour), shared(TourPlan{.itinerary = {day}})));
    EXPECT_EQ(textOf(pdfOf(document)).count("lunch."), 15);
}

TEST_F(PdfServiceTest, ATourPlanIsSavedPrintedAndShared) {
    const auto plan = samplePlan();
    const QString name = "Tour-Plan-Spring_Summer_ Live-2026-03-01.pdf";
    EXPECT_EQ(suggested(service->generateAndSaveTourPlan(shared(tour), plan)), name);

    EXPECT_TRUE(resultOf(service->printTourPlan(shared(tour), plan, "no picture")));
    ASSERT_EQ(machine.printing->jobs.size(), 1);
    EXPECT_EQ(machine.printing->jobs.first().name, "Tour Plan - Spring/Summer: Live");
    EXPECT_THAT(text(machine.printing->jobs.first().pdf), HasSubstr("Tour Itinerary"));

    resultOf(service->generateAndShareTourPlan(shared(tour), plan));
    ASSERT_EQ(machine.sharing->shares.size(), 1);
    const Share &share = machine.sharing->shares.first();
    EXPECT_EQ(share.text, "Here is the tour plan: " + name);
    EXPECT_EQ(QFileInfo(share.files.value(0)).fileName(), name);
    machine.sharing->failure = "no mail program";
    EXPECT_THROW(resultOf(service->generateAndShareTourPlan(shared(tour), plan)), PlatformError);
}

// ---- Invoices ----

Invoice sampleInvoice() {
    return {.invoiceNumber = "INV-7",
            .invoiceDate = DateTime(QDate(2026, 2, 3), QTime()),
            .dueDate = DateTime(QDate(2026, 3, 5), QTime()),
            .fromName = "Glass Harbour",
            .fromAddress = "Main St 1, 10115 Berlin, Germany",
            .fromEmail = "band@glass.example",
            .toName = "Club Nord / Hall: Main",
            .toAddress = "Hafen 2, Hamburg",
            .items = {shared(InvoiceItem{.description = "Performance Fee", .quantity = 2, .unitPrice = 150}),
                      shared(InvoiceItem{.description = "Hotel", .quantity = 1, .unitPrice = 99.5}),
                      shared(InvoiceItem{.description = "Parking", .quantity = 1})},
            .taxRate = 10,
            .notes = "Thank you for the night.",
            .paymentDetails = "IBAN DE00 1234",
            .totalAmount = 439.45};
}

TEST_F(PdfServiceTest, AnInvoiceAddsUp) {
    const QByteArray pdf = resultOf(service->generateInvoiceBytes(shared(sampleInvoice())));
    showPages("invoice", pdf);
    const QString page = textOf(pdf).simplified();
    for (const char *part : {"INVOICE Invoice #: INV-7", "Date Issued: 3 February 2026", "Date Due: 5 March 2026",
                             "Performance Fee 2 $150.00 $300.00", "Hotel 1 $99.50 $99.50", "Parking 1 $0.00 $0.00",
                             "Subtotal: $399.50", "Tax (10.0%): $39.95", "Total: $439.45", "IBAN DE00 1234"})
        EXPECT_THAT(page.toStdString(), HasSubstr(part));
    EXPECT_EQ(pageCountOf(pdf), 1);
    EXPECT_EQ(suggested(service->generateAndSaveInvoice(shared(sampleInvoice()))),
              "Invoice-Club Nord _ Hall_ Main-2026-02-03.pdf");
}

TEST_F(PdfServiceTest, CentsThatWereRoundedOffAreInTheTax) {
    Invoice invoice = sampleInvoice();
    const auto fee = shared(InvoiceItem{.description = "Fee", .quantity = 1, .unitPrice = 500 / 1.19});
    invoice.items = {fee, fee, fee};
    invoice.taxRate = 19;
    invoice.totalAmount = 1500;
    const QString page = textOf(resultOf(service->generateInvoiceBytes(shared(invoice)))).simplified();
    EXPECT_THAT(page.toStdString(), HasSubstr("Subtotal: $1260.51 Tax (19.0%): $239.49 Total: $1500.00"));
    invoice.items = {shared(InvoiceItem{.description = "Fee", .quantity = 1, .unitPrice = 17985.425})};
    EXPECT_THAT(textOf(resultOf(service->generateInvoiceBytes(shared(invoice)))).simplified().toStdString(),
                HasSubstr("Fee 1 $17985.43 $17985.43"));
    invoice.items = {fee, fee, fee};
    invoice.totalAmount = 7;
    invoice.taxRate = 0;
    const QString other = textOf(resultOf(service->generateInvoiceBytes(shared(invoice)))).simplified();
    EXPECT_THAT(other.toStdString(), HasSubstr("Subtotal: $1260.51 Total: $7.00")) << "as it is stored";
}

TEST_F(PdfServiceTest, ALargeAmountStaysOnOneLine) {
    Invoice invoice = sampleInvoice();
    invoice.items = {shared(InvoiceItem{.description = "Festival", .quantity = 2, .unitPrice = 12345678.9})};
    const QString page = textOf(resultOf(service->generateInvoiceBytes(shared(invoice)))).simplified();
    EXPECT_THAT(page.toStdString(), HasSubstr("Festival 2 $12345678.90 $24691357.80"));
}

TEST_F(PdfServiceTest, ALongInvoiceGoesOnUnderTheSameHead) {
    Invoice invoice = sampleInvoice();
    while (invoice.items.size() < 60) invoice.items << invoice.items.first();
    const QByteArray pdf = resultOf(service->generateInvoiceBytes(shared(invoice)));
    showPages("long-invoice", pdf);
    const int pages = pageCountOf(pdf);
    EXPECT_GT(pages, 1);
    EXPECT_EQ(textOf(pdf).count("Unit Price"), pages);
    EXPECT_EQ(textOf(pdf).count("Invoice #: INV-7"), pages);
}

TEST_F(PdfServiceTest, NoPageOfAnInvoiceHasOnlyItsNotes) {
    Invoice invoice = sampleInvoice();
    invoice.paymentDetails += "\nBIC\nBank\nReference";
    for (int pages = 1; pages == 1;) { // until it is one item longer than a page takes
        invoice.items << invoice.items.first();
        const QByteArray pdf = resultOf(service->generateInvoiceBytes(shared(invoice)));
        pages = pageCountOf(pdf);
        if (pages == 1) continue;
        showPages("full-invoice", pdf);
        const QString last = textOf(pdf).section('\f', 1, 1).simplified();
        for (const char *part : {"Page 2 of 2", "Performance Fee", "Total: ", "IBAN DE00 1234"})
            EXPECT_THAT(last.toStdString(), HasSubstr(part));
    }
}

// ---- Saving ----

TEST_F(PdfServiceTest, WhatIsSavedIsAPdfAndReplacesNothingUnasked) {
    const QString folder = machine.folders.documents;
    QDir().mkpath(folder);
    const auto save = [&](const QString &path) {
        machine.fileDialogs->chosen = {path};
        return resultOf(service->generateAndSaveInvoice(shared(sampleInvoice())));
    };
    EXPECT_TRUE(save(folder + "/report.pdf"));
    EXPECT_TRUE(save(folder + "/report"));
    EXPECT_EQ(QDir(folder).entryList({"report*"}), QStringList({"report (2).pdf", "report.pdf"}));
    EXPECT_THROW(save("/dev/null/report.pdf"), std::runtime_error);
}

} // namespace
