#include "features/tours/domain/invoice.h"

#include "support/stored_records.h"

TEST(Invoice, KeepsItsStoredForm) {
    expectUnchanged<Invoice>(
        R"({"invoiceNumber":"7","invoiceDate":"2026-03-01T00:00:00.000","dueDate":null,"fromName":"Me","fromAddress":"",)"
        R"("fromEmail":"","fromPhone":"","toName":"You","toAddress":"","toEmail":"",)"
        R"("items":[{"description":"Show","quantity":2,"unitPrice":50.0},{"description":"","quantity":1,"unitPrice":null}],)"
        R"("taxRate":7.5,"notes":"","paymentDetails":"","totalAmount":107.5,"sent":true,"paid":false,)"
        R"("issuedStatus":"issued","timestamp":"2026-03-01T10:00:00.000","clientId":null,"clientType":"venue"})");
}

TEST(Invoice, ReadsAmountsInAnyForm) {
    expectRewritten<Invoice>({
        {R"({"taxRate":"7.5","totalAmount":"12.25"})", R"({"taxRate":7.5,"totalAmount":12.25})"},
        {R"({"taxRate":"","dueDate":"soon"})", R"({"taxRate":null,"totalAmount":0.0,"dueDate":null})"},
        {R"({"items":[{"quantity":2.9}]})", R"({"items":[{"description":"","quantity":2,"unitPrice":null}]})"},
    });
    expectRefused<Invoice>({
        R"({"invoiceDate":"01/03/2026"})",
        R"({"invoiceDate":5})",
        R"({"dueDate":5})",
        R"({"paid":"true"})",
        R"({"items":{"first":{}}})",
        R"({"items":["x"]})",
        R"({"items":[{"quantity":"2"}]})",
        R"({"toName":1})",
    });
}

TEST(Invoice, TotalsItsLinesWithTax) {
    const DateTime now(QDate(2026, 3, 1));
    Invoice details{.toPhone = "1",
                    .items = {shared(InvoiceItem{.quantity = 2, .unitPrice = 50}), shared(InvoiceItem{.quantity = 1})},
                    .taxRate = 10,
                    .paid = true,
                    .issuedStatus = "paid"};
    const Invoice invoice = Invoice::fromDetails(details, now);
    EXPECT_EQ(invoice.totalAmount, 110.0);
    EXPECT_EQ(invoice.timestamp, now);
    EXPECT_EQ(invoice.issuedStatus, "not_issued");
    EXPECT_FALSE(invoice.paid);
    EXPECT_EQ(Invoice::fromMap(invoice.toMap()).toPhone, "1");
    details.taxRate.reset();
    EXPECT_EQ(Invoice::fromDetails(details, now).totalAmount, 100.0);
}
