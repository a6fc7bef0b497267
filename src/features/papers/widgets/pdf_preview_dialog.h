#pragma once
// Shows an invoice as its PDF will look, from where it can be saved, or mailed and then marked.
#include "features/papers/widgets/invoice_mail.h"

Task<> showPdfPreviewDialog(Scope &scope, QWidget *context, InvoiceMail mail);
