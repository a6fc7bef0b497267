#pragma once
// What a user changes of the documents and invoices of a tour, found by their id and number. One that is saved goes to
// the end of its list.
#include "features/tours/domain/tour.h"

Tour withDocument(Tour tour, SavedDocument document);
Tour withoutDocument(Tour tour, qint64 id);

Tour withInvoice(Tour tour, Invoice invoice);
Tour withInvoiceSent(Tour tour, const QString &invoiceNumber); // stays at its place
Tour withoutInvoice(Tour tour, const QString &invoiceNumber);
