#pragma once
// What an invoice is for: its items, the tax on them, and what they come to.
#include "core/state/scope.h"
#include "features/tours/domain/invoice.h"

#include <QWidget>

class InvoiceLineItemEditor;
class TextField;
class TextLabel;
class QVBoxLayout;

class InvoiceLines : public QWidget {
public:
    InvoiceLines(Scope &scope, QString tourId);
    void show(const InvoiceDetails &details);

private:
    void type(const std::function<void(InvoiceDetails &)> &edit);
    InvoiceLineItemEditor *makeItem(int place);
    void addEditor();
    void removeEditor();

    Scope &scope;
    const QString tourId;
    QVBoxLayout *const items;
    QList<InvoiceLineItemEditor *> editors;
    bool isAdding = false; // the user goes on in the new item
    TextField *const taxRate;
    TextLabel *const subtotal, *const tax, *const total;
};
