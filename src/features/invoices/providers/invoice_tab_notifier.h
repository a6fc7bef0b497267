#pragma once
// The invoice that is being written for a tour. It stays as it was typed until it is saved or given up, whatever is
// synchronised or shown meanwhile.
//
//     auto &invoices = scope.notifier(invoiceTabProvider(tourId));
//     invoices.type([text](InvoiceDraft &draft) { draft.details.notes = text; });
//     const InvoiceReport report = co_await invoices.generateInvoices();
#include "core/async/task.h"
#include "core/state/scope.h"
#include "features/invoices/domain/invoice_draft.h"
#include "features/invoices/domain/show_pricing.h"

struct InvoiceTabState {
    InvoiceDraft draft;
    bool isTyped = false; // the user would miss it
    bool isGenerating = false;
    QString error; // why the last try made none, or not all

    static InvoiceTabState fromMap(const Json &map);
    JsonObject toMap() const; // of what the user would miss
    bool operator==(const InvoiceTabState &) const = default;
};

class InvoiceTabNotifier : public Notifier<InvoiceTabState> {
public:
    InvoiceTabNotifier(Ref &ref, QString tourId);
    void type(const std::function<void(InvoiceDraft &)> &edit);
    void chooseRecipients(const QStringList &keys);
    void followFees(const Tour &latest);
    void startEditingInvoice(const Invoice &invoice);
    void startNewInvoice(); // or goes on with the one that was left for a stored one

    // Also puts an edited one in place of the stored. When all are made a new invoice begins; else the recipients who got
    // none stay chosen.
    Task<InvoiceReport> generateInvoices();

    // Another computer may have issued an invoice, or marked it as paid, before the changes of this one reached it: then
    // it stays as it went out. Gives its number, once; what the user has written is in the form again.
    QString takeBackLostChanges(const Tour &latest);

private:
    InvoiceDraft freshDraft() const;
    QString usualPaymentDetails() const;
    void put(InvoiceTabState next);
    void finish(const InvoiceReport &report, const Shared<Tour> &tour);

    struct SavedChanges {
        InvoiceDraft draft;
        DateTime time;
        bool haveArrived = false; // in the tour as it is shown
    };

    const QString userId, tourId;
    ShowPrices prices;                      // as last followed
    std::optional<QString> paymentDetails;  // as last typed
    std::optional<InvoiceTabState> waiting; // a new invoice, while a stored one is edited
    QList<SavedChanges> saved;              // of stored ones, the latest of each
};

inline constexpr NotifierFamily<InvoiceTabNotifier> invoiceTabProvider; // by tour id
