#pragma once
// One line of an invoice, as it is typed.
#include "core/widgets/card.h"

struct InvoiceItem;
class NumberField;
class TextField;

class InvoiceLineItemEditor : public Card {
    Q_OBJECT
public:
    explicit InvoiceLineItemEditor(int number, QWidget *parent = nullptr);
    void show(const InvoiceItem &item, const QString &unreadPrice); // typed text that reads the same stays

Q_SIGNALS:
    void changed(std::function<void(InvoiceItem &)> edit);
    void priceTyped(const QString &text);
    void removeRequested();

private:
    TextField *const description, *const quantity;
    NumberField *const unitPrice;
};
