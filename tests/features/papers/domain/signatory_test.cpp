#include "features/papers/domain/signatory.h"

#include "features/tours/domain/saved_document.h"

#include <gtest/gtest.h>

namespace {

const DateTime morning(QDate(2026, 3, 1), QTime(9, 0));
const SavedDocument deal{
    .id = 5, .documentName = "Deal", .content = "<p>Café: 500</p>\n<p>Due at once.</p>", .isSigned = true};

SavedDocument with(const QString &text) {
    SavedDocument changed = deal;
    changed.content = text;
    return changed;
}

TEST(Signatory, StandsUnderTheVeryTextThatTheUserSigned) {
    const SignedContracts own = withSigned({}, deal, "tour_1", morning, "Mara");
    const struct {
        const char *what;
        SavedDocument contract;
        QString tourId;
        Signatory signatory;
    } cases[] = {
        {"as it was", deal, "tour_1", Signatory::User},
        {"from a web service with other line ends", with("<p>Café: 500</p>\r\n<p>Due at once.</p>\r\n"), "tour_1",
         Signatory::User},
        {"with accents in two parts", with(deal.content.normalized(QString::NormalizationForm_D)), "tour_1",
         Signatory::User},
        {"changed", with("<p>Café: 900</p>\n<p>Due at once.</p>"), "tour_1", Signatory::OthersSinceThen},
        {"with its lines in one", with("<p>Café: 500</p> <p>Due at once.</p>"), "tour_1", Signatory::OthersSinceThen},
        {"of another tour", deal, "tour_2", Signatory::Others},
        {"another one",
         {.id = 55, .documentName = "Deal", .content = deal.content, .isSigned = true},
         "tour_1",
         Signatory::Others},
        {"taken off", {.id = 5, .documentName = "Deal", .content = deal.content}, "tour_1", Signatory::Nobody},
    };
    for (const auto &[what, contract, tourId, signatory] : cases) {
        EXPECT_EQ(signatoryOf(contract, tourId, own), signatory) << what;
        const SavedDocument stored = SavedDocument::fromMap(Json::parse(Json(contract.toMap()).toUtf8()).value());
        EXPECT_EQ(signatoryOf(stored, tourId, own), signatory) << what << ", stored";
    }
    EXPECT_EQ(signingTime(deal, "tour_1", own), morning);
    const auto again = withSigned(own, deal, "tour_1", morning.addDays(1), "Mara");
    EXPECT_EQ(again.size(), 1);
    EXPECT_EQ(signingTime(deal, "tour_1", again), morning.addDays(1));
    EXPECT_TRUE(withoutSigned(own, with("anything"), "tour_1").isEmpty())
        << "nobody puts an earlier text back under it";
}

TEST(Signatory, ATourIsForgottenWithAllItsContracts) {
    SavedDocument other = deal;
    other.id = 6;
    const SignedContracts elsewhere = withSigned({}, deal, "tour_12", morning, "Mara");
    const SignedContracts all =
        withSigned(withSigned(elsewhere, deal, "tour_1", morning, "Mara"), other, "tour_1", morning, "Mara");
    EXPECT_EQ(withoutTour(all, "tour_1"), elsewhere);
}

} // namespace
