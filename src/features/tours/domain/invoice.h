#pragma once
// Invoices of a tour, and the editor's working copy of one.
#include "core/values/date_time.h"
#include "core/values/records.h"

struct InvoiceItem {
    QString description;
    qint64 quantity = 0;
    std::optional<double> unitPrice;
    JsonObject others;

    static InvoiceItem fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const InvoiceItem &) const = default;
};

// What the invoice editor works on. It is never stored.
struct InvoiceDetails {
    QString invoiceNumber;
    DateTime invoiceDate = DateTime::now();
    std::optional<DateTime> dueDate;
    QString fromName, fromAddress, fromEmail, fromPhone;
    QString toName, toAddress, toEmail, toPhone;
    QList<Shared<InvoiceItem>> items;
    std::optional<double> taxRate; // per cent
    QString notes;
    QString paymentDetails;
    std::optional<QString> clientId;
    std::optional<QString> clientType;
    JsonObject others;

    static InvoiceDetails fromInvoice(const struct Invoice &invoice);
    bool operator==(const InvoiceDetails &) const = default;
};

// Within a tour an invoice is found by its number.
struct Invoice {
    QString invoiceNumber;
    DateTime invoiceDate = DateTime::now();
    std::optional<DateTime> dueDate;
    QString fromName, fromAddress, fromEmail, fromPhone;
    QString toName, toAddress, toEmail;
    QList<Shared<InvoiceItem>> items;
    std::optional<double> taxRate; // per cent
    QString notes;
    QString paymentDetails;
    double totalAmount = 0; // with tax
    bool sent = false;
    bool paid = false;
    QString issuedStatus = "not_issued"; // or "issued" or "paid"
    DateTime timestamp = DateTime::now();
    std::optional<QString> clientId;   // a venue's key or an outlet's name
    std::optional<QString> clientType; // "venue" or "media"
    JsonObject others;

    double totalOfItems() const; // with tax

    // A new invoice with the total of these details.
    static Invoice fromDetails(const InvoiceDetails &details, const DateTime &now);

    static Invoice fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const Invoice &) const = default;
};
