#pragma once
// One line of an invoice, as it is typed.
#include "core/widgets/card.h"
#include "core/widgets/text_field.h"

struct InvoiceItem;

class InvoiceLineItemEditor : public Card {
    Q_OBJECT
public:
    explicit InvoiceLineItemEditor(int number, QWidget *parent = nullptr);
    void show(const InvoiceItem &item); // typed text that reads the same stays

Q_SIGNALS:
    void changed(std::function<void(InvoiceItem &)> edit);
    void removeRequested();

private:
    TextField *const description, *const quantity, *const unitPrice;
};
