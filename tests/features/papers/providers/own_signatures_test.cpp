#include "features/papers/providers/own_signatures.h"

#include "features/settings/providers/settings_notifier.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/providers/tour_list_notifier.h"
#include "support/open_tour.h"

namespace {

class OwnSignaturesTest : public TourFixture {
protected:
    OwnSignaturesTest() {
        change([](Tour &tour) {
            tour.documents << shared(SavedDocument{.id = 1, .content = "The fee is 500.", .isSigned = true});
        });
    }
    Shared<SavedDocument> contract() { return shown()->documents.first(); }
    Signatory signatory() { return signatoryOf(*contract(), tourId, ownSignatures(scope)); }
};

TEST_F(OwnSignaturesTest, WhatThisComputerCantKeepIsNotSigned) {
    const auto write = [](Tour tour) {
        tour.color = "blue";
        return tour;
    };
    machine.preferences->failure = "the disk is full";
    EXPECT_TRUE(resultOf(sign(scope, tourId, contract(), write)).problem.contains("the disk is full"));
    EXPECT_NE(stored()->color, "blue");
    EXPECT_EQ(signatory(), Signatory::Others);
    machine.preferences->failure.clear();
    refuseWrites(true);
    EXPECT_FALSE(resultOf(sign(scope, tourId, contract(), write)));
    EXPECT_EQ(signatory(), Signatory::Others);
    refuseWrites(false);
    EXPECT_TRUE(resultOf(sign(scope, tourId, contract(), write)));
    EXPECT_EQ(signatory(), Signatory::User);

    const auto signedAt = [this] { return signingTime(*contract(), tourId, ownSignatures(scope)); };
    const auto first = signedAt();
    clock->advance(std::chrono::hours(72));
    EXPECT_TRUE(resultOf(sign(scope, tourId, contract(), write)));
    EXPECT_EQ(signedAt(), first) << "the client's signature came later";
    EXPECT_TRUE(resultOf(takeOffSignature(scope, tourId, contract(), write)));
    EXPECT_EQ(signatory(), Signatory::Others);
}

TEST_F(OwnSignaturesTest, ATextThatWasChangedMeanwhileIsNotSigned) {
    const auto read = contract();
    const auto rewrite = [this](const QString &text) {
        change([&text](Tour &tour) {
            SavedDocument changed = *tour.documents.first();
            changed.content = text;
            tour.documents.first() = shared(changed);
        });
    };
    rewrite("The fee is 9.");
    const auto pay = [](Tour tour) {
        tour.color = "blue";
        return tour;
    };
    EXPECT_EQ(resultOf(sign(scope, tourId, read, pay)).problem, changedMeanwhile);
    EXPECT_NE(stored()->color, "blue");
    rewrite(read->content);
    EXPECT_EQ(signatory(), Signatory::Others) << "the user was told that he hasn't signed";
}

TEST_F(OwnSignaturesTest, OnesWithoutANameKeepThatOfTheAgentWhoGoes) {
    keepSigners(scope, &screen);
    const auto signer = [this] { return signerName(*contract(), tourId, ownSignatures(scope)); };
    const auto appoint = [this](const char *agent) {
        change([agent](Tour &tour) {
            tour.bookingAgent = agent;
            tour.color += agent; // also for the one who stays
        });
        runPending();
    };
    appoint("Mara");
    EXPECT_TRUE(resultOf(sign(scope, tourId, contract(), [](Tour tour) { return tour; })));
    SignedContract old = *ownSignatures(scope).first();
    old.signer.reset();
    resultOf(scope.notifier(settingsProvider).setSignedContracts({shared(old)}));
    Tour header = *shown();
    header.isSummary = true; // until the web service tells more
    header.bookingAgent.reset();
    scope.notifier(tourListProvider).updateSingleTourInState(shared(header));
    runPending();
    for (const char *agent : {"Mara", "Jonas", "Ann"}) appoint(agent);
    EXPECT_TRUE(runUntil([&] { return signer() == "Mara"; })) << signer().value_or("none").toStdString();
}

TEST_F(OwnSignaturesTest, AreForgottenOnceTheWebServiceHasDeletedTheirTour) {
    const auto pass = [](Tour tour) { return tour; };
    forgetDeletedTours(scope, &screen);
    EXPECT_TRUE(resultOf(sign(scope, tourId, contract(), pass)));
    ASSERT_EQ(ownSignatures(scope).size(), 1);
    resultOf(repository()->syncToCloud(userId(), tourId));
    service.fail("DELETE tours/{}", {.status = 500});
    EXPECT_TRUE(resultOf(repository()->deleteTour(userId(), tourId)));
    ASSERT_TRUE(runUntil([this] { return !service.requests("DELETE tours/{}").isEmpty(); }));
    runPending();
    EXPECT_EQ(ownSignatures(scope).size(), 1) << "the tour may come back";
    service.heal();
    resultOf(repository()->processPendingSyncs());
    EXPECT_TRUE(runUntil([this] { return ownSignatures(scope).isEmpty(); }));
}

} // namespace
