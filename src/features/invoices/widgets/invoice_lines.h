#pragma once
// What an invoice is for: its items, the tax on them, and what they come to.
#include "core/state/scope.h"
#include "features/invoices/domain/invoice_draft.h"

#include <QWidget>

class InvoiceLineItemEditor;
class NumberField;
class TextLabel;
class QVBoxLayout;

class InvoiceLines : public QWidget {
public:
    InvoiceLines(Scope &scope, QString tourId);
    void show(const InvoiceDraft &draft, const QString &notice);

private:
    void type(const std::function<InvoiceDraft(InvoiceDraft)> &edit);
    InvoiceLineItemEditor *makeItem(int place);
    void addEditor();
    void removeEditor();

    Scope &scope;
    const QString tourId;
    TextLabel *const notice;
    QVBoxLayout *const items;
    QList<InvoiceLineItemEditor *> editors;
    bool isAdding = false; // the user goes on in the new item
    NumberField *const taxRate;
    TextLabel *const subtotal, *const tax, *const total;
};
