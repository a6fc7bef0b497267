#pragma once
// The e-mail with which an invoice goes to its client.
#include "core/utils/date_format.h"
#include "features/mail/domain/compose_address.h"
#include "features/tours/domain/tour.h"

// What its template is filled in at: "Contact Name", "Invoice Number" ...
QStringList invoiceVariables();

// Without a recipient when the invoice has no usable address.
EmailDraft invoiceText(const Invoice &invoice, const Tour &tour, const QString &text, const DateFormat &dateFormat);
