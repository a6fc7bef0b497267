#pragma once
// The number of a new invoice, or those of several. What nobody types is proposed.
#include "core/state/scope.h"
#include "features/invoices/domain/invoice_draft.h"

#include <QWidget>

class CheckRow;
class TextField;

class InvoiceNumbering : public QWidget {
public:
    InvoiceNumbering(Scope &scope, QString tourId);
    void show(const InvoiceDraft &draft, const Tour &tour);

private:
    TextField *makeNumber(const QString &label, std::function<void(InvoiceDraft &, const QString &)> take);
    void makeFields(const QStringList &recipients, const Tour &tour);

    Scope &scope;
    const QString tourId;
    CheckRow *const automatic;
    TextField *const only, *const first;
    QWidget *const ownNumbers;
    QHash<QString, TextField *> fields; // by recipient
    QHash<TextField *, QString> proposed;
};
