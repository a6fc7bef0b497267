#include "features/papers/widgets/pdf_preview_dialog.h"

#include "core/widgets/typeset_view.h"
#include "features/itinerary/itinerary_fixture.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/tour.h"
#include "support/mailbox.h"

namespace {

Invoice sampleInvoice() {
    Invoice invoice{.invoiceNumber = "INV/7",
                    .invoiceDate = DateTime(QDate(2026, 3, 1), QTime(12, 0)),
                    .dueDate = DateTime(QDate(2026, 3, 15), QTime(0, 0)),
                    .fromName = "Aurora",
                    .fromAddress = "12 Fjord Lane\nBergen",
                    .fromEmail = "aurora@tour.example",
                    .toName = "Harbour Hall",
                    .toAddress = "Leeds, UK",
                    .toEmail = "hall@venue.example",
                    .notes = "Thank you for a wonderful night.",
                    .paymentDetails = "IBAN NO93 8601 1117 947",
                    .totalAmount = 1450};
    invoice.items = {shared(InvoiceItem{.description = "Performance fee", .quantity = 1, .unitPrice = 1200}),
                     shared(InvoiceItem{.description = "Hotel, two rooms", .quantity = 2, .unitPrice = 125})};
    return invoice;
}

class PdfPreviewDialogTest : public ItineraryFixture {
protected:
    void preview(const QString &recipient = "hall@venue.example") {
        open({}, [](Tour &tour) { tour.invoices = {shared(sampleInvoice())}; });
        const auto card = std::make_unique<QWidget>(&window); // another takes its place when the invoice changes
        closed = showPdfPreviewDialog(
            scope, card.get(), {tourId, tour().invoices.first(), {recipient, "Invoice INV/7 for Aurora", "<p>Hi</p>"}});
        ASSERT_TRUE(runUntil([this] { return findShown<TypesetView>(window); }));
        runPending();
    }
    void useProvider(const QString &provider) { resultOf(scope.notifier(settingsProvider).setEmailProvider(provider)); }
    Invoice invoice() { return *tour().invoices.first(); }
    std::optional<Task<>> closed;
};

TEST_F(PdfPreviewDialogTest, TheInvoiceIsSeenAndSaved) {
    preview();
    screenshot("invoice-preview", window, {{1400, 900}, {400, 750}});
    EXPECT_TRUE(says("INV/7"));
    const QTemporaryDir folder;
    machine.fileDialogs->chosen = {folder.filePath("bill.pdf")};
    press("Download PDF");
    ASSERT_TRUE(runUntil([&folder] { return QFile::exists(folder.filePath("bill.pdf")); }));
    machine.fileDialogs->chosen = {folder.filePath("bill.pdf/none.pdf")};
    press("Download PDF");
    EXPECT_TRUE(runUntil([this] { return says("The invoice could not be saved: "); }));
    EXPECT_TRUE(button("Download PDF"));
}

TEST_F(PdfPreviewDialogTest, ItKeepsToAPartOfItsWindow) {
    preview();
    const auto dialogSize = [this] { return findShown<TypesetView>(window)->parentWidget()->size(); };
    window.resize(700, 1000);
    runPending();
    EXPECT_LE(dialogSize().width(), 665);
    EXPECT_LE(dialogSize().height(), 880);
    window.resize(1400, 1000);
    runPending();
    EXPECT_NEAR(dialogSize().width(), 820, 2);
}

TEST_F(PdfPreviewDialogTest, OneThatWentOutCountsAsSentAndIsAskedAbout) {
    preview();
    useProvider("Gmail");
    signInToMailbox(*machine.secrets);
    press("Email Invoice");
    ASSERT_TRUE(runUntil([this] { return button("Send Email"); }));
    press("Cancel");
    EXPECT_TRUE(runUntil([this] { return button("Email Invoice")->isEnabled(); }));
    EXPECT_FALSE(invoice().sent);

    press("Email Invoice");
    ASSERT_TRUE(runUntil([this] { return button("Send Email"); }));
    press("Send Email");
    ASSERT_TRUE(runUntil([this] { return button("Mark as Paid"); }));
    EXPECT_TRUE(invoice().sent);
    EXPECT_FALSE(button("Email Invoice")) << "the preview has gone";
    EXPECT_EQ(service.state.mails.last().attachments.first().name, "Invoice-INV_7.pdf");
    press("Mark as Paid");
    resultOf(*closed);
    EXPECT_EQ(invoice().issuedStatus, "paid");
    EXPECT_TRUE(invoice().paid);
}

TEST_F(PdfPreviewDialogTest, OfADraftOnlyTheUserKnowsWhetherItWentOut) {
    for (const auto &[answer, isSent] : {std::pair("Cancel", false), {"Mark as Issued", true}}) {
        preview();
        useProvider("Default App");
        const QTemporaryDir folder;
        machine.fileDialogs->chosen = {folder.filePath("bill.pdf")};
        press("Email Invoice");
        ASSERT_TRUE(runUntil([this] { return button("Continue to Email"); }));
        press("Continue to Email");
        ASSERT_TRUE(runUntil([this] { return button("Mark as Issued"); }));
        EXPECT_FALSE(invoice().sent);
        press(answer);
        resultOf(*closed);
        EXPECT_EQ(invoice().sent, isSent) << answer;
        EXPECT_EQ(invoice().issuedStatus, isSent ? "issued" : "not_issued");
    }
}

TEST_F(PdfPreviewDialogTest, WithoutAnAddressItCannotBeMailed) {
    preview("");
    EXPECT_FALSE(button("No recipient email found")->isEnabled());
}

} // namespace
