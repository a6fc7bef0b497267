#include "features/tours/domain/invoice.h"

#include "core/values/creation_time.h"
#include "core/values/fields.h"

namespace {

const Fields<InvoiceItem> item{
    {"description", &InvoiceItem::description, as::strictText},
    {"quantity", &InvoiceItem::quantity, as::truncatedNumber},
    {"unitPrice", &InvoiceItem::unitPrice, as::numberInText},
};

std::optional<DateTime> dateInText(const Json &value) { return DateTime::parse(as::strictText(value)); }

DateTime timestamp(const JsonObject &invoice) { return creationTimeIn(invoice, u"timestamp"); }

const Fields<Invoice> fields{
    {"invoiceNumber", &Invoice::invoiceNumber, as::strictText},
    {"invoiceDate", &Invoice::invoiceDate, as::strictDate},
    {"dueDate", &Invoice::dueDate, dateInText},
    {"fromName", &Invoice::fromName, as::strictText},
    {"fromAddress", &Invoice::fromAddress, as::strictText},
    {"fromEmail", &Invoice::fromEmail, as::strictText},
    {"fromPhone", &Invoice::fromPhone, as::strictText},
    {"toName", &Invoice::toName, as::strictText},
    {"toAddress", &Invoice::toAddress, as::strictText},
    {"toEmail", &Invoice::toEmail, as::strictText},
    {"items", &Invoice::items, as::strictRecords<InvoiceItem>},
    {"taxRate", &Invoice::taxRate, as::numberInText},
    {"notes", &Invoice::notes, as::strictText},
    {"paymentDetails", &Invoice::paymentDetails, as::strictText},
    {"totalAmount", &Invoice::totalAmount, as::numberInText},
    {"sent", &Invoice::sent, as::strictFlag},
    {"paid", &Invoice::paid, as::strictFlag},
    {"issuedStatus", &Invoice::issuedStatus, as::strictText},
    {"timestamp", &Invoice::timestamp, timestamp},
    {"clientId", &Invoice::clientId, as::strictText},
    {"clientType", &Invoice::clientType, as::strictText},
};

const QString toPhoneKey = "toPhone"; // which older versions don't know

double totalOf(const QList<Shared<InvoiceItem>> &items, const std::optional<double> &taxRate) {
    double subtotal = 0;
    for (const auto &item : items) subtotal += double(item->quantity) * item->unitPrice.value_or(0);
    return subtotal + taxRate.value_or(0) / 100 * subtotal;
}

} // namespace

InvoiceItem InvoiceItem::fromMap(const Json &map) { return item.read(map); }
JsonObject InvoiceItem::toMap() const { return item.write(*this); }

Invoice Invoice::fromMap(const Json &map) { return fields.read(map); }
JsonObject Invoice::toMap() const { return fields.write(*this); }

double Invoice::totalOfItems() const { return totalOf(items, taxRate); }

Invoice Invoice::fromDetails(const InvoiceDetails &details, const DateTime &now) {
    JsonObject others = details.others;
    if (!details.toPhone.isEmpty()) others.set(toPhoneKey, details.toPhone);
    return {
        .invoiceNumber = details.invoiceNumber,
        .invoiceDate = details.invoiceDate,
        .dueDate = details.dueDate,
        .fromName = details.fromName,
        .fromAddress = details.fromAddress,
        .fromEmail = details.fromEmail,
        .fromPhone = details.fromPhone,
        .toName = details.toName,
        .toAddress = details.toAddress,
        .toEmail = details.toEmail,
        .items = details.items,
        .taxRate = details.taxRate,
        .notes = details.notes,
        .paymentDetails = details.paymentDetails,
        .totalAmount = totalOf(details.items, details.taxRate),
        .timestamp = now,
        .clientId = details.clientId,
        .clientType = details.clientType,
        .others = others,
    };
}

InvoiceDetails InvoiceDetails::fromInvoice(const Invoice &invoice) {
    JsonObject others = invoice.others;
    others.remove(toPhoneKey);
    return {
        .invoiceNumber = invoice.invoiceNumber,
        .invoiceDate = invoice.invoiceDate,
        .dueDate = invoice.dueDate,
        .fromName = invoice.fromName,
        .fromAddress = invoice.fromAddress,
        .fromEmail = invoice.fromEmail,
        .fromPhone = invoice.fromPhone,
        .toName = invoice.toName,
        .toAddress = invoice.toAddress,
        .toEmail = invoice.toEmail,
        .toPhone = invoice.others[toPhoneKey].toString(),
        .items = invoice.items,
        .taxRate = invoice.taxRate,
        .notes = invoice.notes,
        .paymentDetails = invoice.paymentDetails,
        .clientId = invoice.clientId,
        .clientType = invoice.clientType,
        .others = others,
    };
}
