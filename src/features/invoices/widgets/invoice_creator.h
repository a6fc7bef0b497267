#pragma once
// Writes invoices, one or one for each of several recipients, and edits a stored one. The form shows what
// invoiceTabProvider holds and tells it what is typed.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/invoices/providers/invoice_tab_notifier.h"

#include <QPointer>

class Button;
class EditorHeading;
class InvoiceLines;
class InvoiceNumbering;
class PickerField;
class RecipientField;
class TextField;
class TextLabel;

class InvoiceCreator : public Card {
public:
    InvoiceCreator(Scope &scope, QString tourId, std::function<void()> close);

private:
    using Text = QString Invoice::*;
    TextField *bind(TextField *field, Text text);
    TextField *makeAddress(Text text);
    QWidget *makeParty(const QString &title, Text name, Text address, Text email, Text phone);
    PickerField *makeDate(const QString &label, bool isDue);
    Button *makeNoDueDate();
    QWidget *makeForm();
    QLayout *makeButtons();

    void type(const std::function<void(InvoiceDraft &)> &edit);
    void chooseRecipients(const QStringList &keys);
    Task<> pickDate(bool isDue);
    void show();
    void showOutcome();
    Task<> leave(); // gives up what was typed
    static Task<> generate(Scope &scope, QString tourId, QPointer<InvoiceCreator> creator);

    Scope &scope;
    const QString tourId;
    const std::function<void()> close;
    InvoiceTabState state;

    EditorHeading *const heading;
    RecipientField *recipients;
    InvoiceNumbering *numbering;
    PickerField *invoiceDate, *dueDate;
    QWidget *form, *parties, *sender, *client;
    InvoiceLines *lines;
    TextField *notes;
    QList<std::pair<TextField *, Text>> texts;
    TextLabel *problem;
    Button *create, *cancel, *noDueDate;
};
