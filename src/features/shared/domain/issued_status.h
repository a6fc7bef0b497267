#pragma once
// What the user can say of a contract, an invoice or a press release when its status is asked for.
#include <QList>
#include <QString>

enum class IssuedStatusAction { markIssued, markNotIssued, markSigned, markPaid, markExecuted, cancel };

enum class DocumentKind { contract, invoice, pressRelease };

// In the order of the dialog's buttons. The status is "not_issued", "issued", "signed", "paid" or something unknown.
QList<IssuedStatusAction> issuedStatusChoices(const QString &status, DocumentKind kind);
