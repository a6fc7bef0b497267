#pragma once
// Invoices of a tour.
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

// Within a tour an invoice is known by its number and its client: by his id, or by his name when he has none.
struct Invoice {
    QString invoiceNumber;
    DateTime invoiceDate = DateTime::now();
    std::optional<DateTime> dueDate;
    QString fromName, fromAddress, fromEmail, fromPhone;
    QString toName, toAddress, toEmail, toPhone;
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

    QString client() const { return clientId.value_or(QString()).isEmpty() ? toName : *clientId; }
    double totalOfItems() const; // with tax

    // What the editor has made, as it is stored: with its total, and neither issued nor sent nor paid.
    static Invoice fromDetails(Invoice details, const DateTime &now);

    static Invoice fromMap(const Json &map);
    JsonObject toMap() const;
    static QStringList clientKeys(); // under which it stores what it says of its client
    bool operator==(const Invoice &) const = default;
};

Invoice withClientOf(Invoice invoice, const Invoice &other);

// A venue may be saved twice, or deleted and saved again: it has another id then, and is the same client.
bool haveSameClient(const Invoice &one, const Invoice &other);
