#include "features/shared/domain/issued_status.h"

#include <gtest/gtest.h>

namespace {

TEST(IssuedStatus, offersWhatTheDocumentCanBecome) {
    using enum IssuedStatusAction;
    struct Case {
        DocumentKind kind;
        const char *status;
        QList<IssuedStatusAction> choices;
    };
    const QList<Case> cases{
        {DocumentKind::contract, "not_issued", {cancel, markIssued, markSigned}},
        {DocumentKind::contract, "issued", {cancel, markNotIssued, markSigned}},
        {DocumentKind::contract, "signed", {cancel, markNotIssued}},
        {DocumentKind::contract, "paid", {cancel, markNotIssued, markSigned}},
        {DocumentKind::contract, "draft", {cancel, markNotIssued, markIssued, markSigned}},
        {DocumentKind::invoice, "not_issued", {cancel, markIssued, markPaid}},
        {DocumentKind::invoice, "issued", {cancel, markNotIssued, markPaid}},
        {DocumentKind::invoice, "signed", {cancel, markNotIssued, markPaid}},
        {DocumentKind::invoice, "paid", {cancel, markNotIssued}},
        {DocumentKind::invoice, "", {cancel, markNotIssued, markIssued, markPaid}},
        {DocumentKind::pressRelease, "not_issued", {cancel, markIssued}},
        {DocumentKind::pressRelease, "issued", {cancel, markNotIssued}},
        {DocumentKind::pressRelease, "paid", {cancel, markNotIssued}},
        {DocumentKind::pressRelease, "draft", {cancel, markNotIssued, markIssued}},
    };
    for (const Case &each : cases)
        EXPECT_EQ(issuedStatusChoices(each.status, each.kind), each.choices) << int(each.kind) << each.status;
}

} // namespace
