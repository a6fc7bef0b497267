#pragma once
// One invoice of a tour with what can be done with it. It follows the tour by itself.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "features/papers/domain/tour_papers.h"

class AppTapArea;
class Button;
class PaperStatusChip;
class Pill;
class TextLabel;

class InvoiceCard : public Card {
public:
    using EditInvoice = std::function<void(const Invoice &)>;
    InvoiceCard(Scope &scope, QString tourId, PaperKey invoice, EditInvoice edit);

private:
    QLayout *makeHeader();
    QLayout *makeButtons();
    void show();

    Scope &scope;
    const QString tourId;
    const PaperKey key;
    const EditInvoice editInvoice;
    Shared<Invoice> invoice;
    QString hasSameNumber; // the client of another one
    AppTapArea *face; // opens the preview
    Pill *number;
    TextLabel *name, *details, *amount;
    PaperStatusChip *status;
    Button *mail, *download, *edit, *trash;
};
