#pragma once
// The e-mail with which a contract goes to its client.
#include "features/mail/domain/compose_address.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/tour.h"

// What its template is filled in at: "Contact Name", "Document Name" ...
QStringList contractVariables();

// Without a recipient when the client can't be written to.
EmailDraft contractMail(const SavedDocument &contract, const Tour &tour, const QString &text);
