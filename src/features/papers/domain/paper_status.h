#pragma once
// What has become of a contract, an invoice or a press release. Every screen asks and changes it here; a widget asks the
// user with askForPaperStatus(), see paper_status_chip.h.
#include "features/papers/domain/tour_papers.h"

enum class PaperStatus { Open, Issued, Done }; // done: signed or paid

PaperStatus statusOf(const SavedDocument &contract); // of its way to the client; the user's signature alone is no step
PaperStatus statusOf(const Invoice &invoice);
PaperStatus statusOf(const SavedPressRelease &release);
std::optional<PaperStatus> statusIn(const Tour &tour, const PaperKey &paper); // none when it is gone
QString wordFor(PaperStatus status, DocumentKind kind);    // "Not Issued", "Issued", "Signed", "Paid"
QString storedWord(PaperStatus status, DocumentKind kind); // "not_issued" ..., which showMarkAsIssuedDialog() takes

// A contract that the user has signed counts as signed until it is issued; from then on the client's signature is
// awaited.
bool countsAsSigned(const SavedDocument &contract);
inline bool countsAsPaid(const Invoice &invoice) { return statusOf(invoice) == PaperStatus::Done; }

// As chosen in the status dialog, or "markIssued" when it was mailed. The user's signature stays in a contract that is
// issued.
Tour withPaperStatus(Tour tour, const PaperKey &key, IssuedStatusAction action, const DateTime &now);

// What was mailed counts as issued. When its text has changed since, a contract stands there as it was mailed beside the
// new one, and an invoice stays a draft.
Tour withMailed(Tour tour, const PaperKey &paper, const Tour &whenMailed);

// Somebody has changed an invoice since: its client hasn't got this one.
bool isCorrected(const Tour &tour, const Invoice &known);

// Puts the user's signature into a contract, or takes it off.
void setSigned(SavedDocument &contract, const std::optional<DateTime> &time);
bool hasSignature(const SavedDocument &contract); // the user's or the client's

// Signed or sent since the user opened it.
bool isAgreedSince(const SavedDocument &opened, const SavedDocument &stored);

// What the user has made of a contract's text, with what was changed elsewhere meanwhile. When that was deleted, signed or
// sent since he opened it, the new text becomes a contract of its own.
Tour withContractText(Tour tour, const SavedDocument &edited, const QString &text);
