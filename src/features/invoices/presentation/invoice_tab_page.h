#pragma once
// The Invoices tab of a tour: its invoices with what is paid and owed, the fees of its shows, and the e-mail that takes
// the invoices to their clients.
#include "features/papers/widgets/papers_page.h"

class InvoiceTabPage : public PapersPage {
public:
    InvoiceTabPage(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};
