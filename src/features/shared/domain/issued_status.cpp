#include "features/shared/domain/issued_status.h"

QList<IssuedStatusAction> issuedStatusChoices(const QString &status, DocumentKind kind) {
    QList<IssuedStatusAction> choices{IssuedStatusAction::cancel};
    if (status != "not_issued") choices << IssuedStatusAction::markNotIssued;
    if (status != "issued" && status != "paid" && status != "signed") choices << IssuedStatusAction::markIssued;
    if (kind == DocumentKind::invoice && status != "paid") choices << IssuedStatusAction::markPaid;
    if (kind == DocumentKind::contract && status != "signed") choices << IssuedStatusAction::markSigned;
    return choices;
}
