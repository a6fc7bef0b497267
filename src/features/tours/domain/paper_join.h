#pragma once
// Press releases, contracts and invoices of a tour. What two sides have written into a draft is joined; a paper that was
// signed, issued or paid says what it said then, and nobody mixes it with another version.
#include "features/tours/domain/sides.h"

Json joinPressReleases(const Sides &releases);
Json joinDocuments(const Sides &documents);
Json joinInvoices(const Sides &invoices);

// What a user has made of a known invoice, put into the one that is stored by now. It is a draft again.
struct Invoice;
Invoice joinEditedInvoice(const Invoice &known, const Invoice &edited, const Invoice &stored);
