#include "features/contracts/providers/contract_generator.h"

#include "features/contracts/domain/custom_templates.h"
#include "features/itinerary/itinerary_fixture.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

class ContractGeneratorTest : public ItineraryFixture {
protected:
    void SetUp() override { open({show(3, "Hall", "Leeds"), show(4, "Club", "York")}); }
    static ContractOrder order(const QString &content, const QStringList &recipients) {
        return {.document = {.name = "Deal", .content = content, .fields = fieldsIn(content)},
                .category = "Mine",
                .recipients = recipients};
    }
    ContractGenerator &generator() { return scope.notifier(contractGeneratorProvider(tourId)); }
    QString contents() {
        QStringList told;
        for (const auto &each : tour().documents) told << each->content;
        return told.join(" / ");
    }
    const QString hall = "venue-Hall-Leeds", club = "venue-Club-York";
};

TEST_F(ContractGeneratorTest, EachRecipientGetsHisOwn) {
    const ContractReport report = resultOf(generator().generate(order("[VENUE_NAME] [SHOW_DATE]", {hall, club})));
    EXPECT_EQ(report.summary(), "Generated 2 of 2 documents successfully.");
    EXPECT_EQ(contents(), "Hall March 3, 2026 / Club March 4, 2026");
    const SavedDocument contract = *tour().documents.last();
    EXPECT_EQ(contract.clientId, "Club-York");
    EXPECT_EQ(contract.clientName, "Club");
    EXPECT_EQ(contract.clientType, "venue");
    EXPECT_EQ(contract.formData[u"VENUE_NAME"].toString(), "Club");
    EXPECT_NE(contract.id, tour().documents.first()->id);
}

TEST_F(ContractGeneratorTest, EachHasHisOwnTownAndNights) {
    const QString mill = "venue-Mill-";
    change([](Tour tour) {
        const Tour longer = sampleTour(
            {show(3, "Hall", "Leeds"), show(4, "Club", "York"), show(5, "Club", "York"), show(6, "Mill", "")});
        tour.savedVenues = longer.savedVenues;
        tour.tourPlans = longer.tourPlans;
        return tour;
    });
    ContractOrder wanted =
        order("[VENUE_NAME] books [ARTIST_NAME] for [CONCERT_DATE] in [VENUE_CITY]. [VENUE_SHARE]", {mill, club, hall});
    const auto type = [&wanted](int field, const QString &text) {
        wanted.form = withTyped(wanted.form, wanted.document.fields[field], wanted.recipients.last(), text);
    };
    type(2, "3 March");
    type(3, "LS1 Leeds");
    type(4, "20%");
    const ContractReport report = resultOf(generator().generate(wanted));
    EXPECT_EQ(report.summary(), "Generated 2 of 3 documents. Mill: \"VENUE CITY\" is empty.");
    EXPECT_EQ(contents(), "Club books Aurora for March 4, 2026 and March 5, 2026 in York. 20% / "
                          "Hall books Aurora for 3 March in LS1 Leeds. 20%");
}

TEST_F(ContractGeneratorTest, SixtyVenuesGetTheirsAtOnce) {
    ContractOrder wanted = order("[VENUE_NAME]: [VENUE_CONTACT_PERSON], [VENUE_EMAIL], [VENUE_PHONE]", {});
    Records<Venue> venues;
    for (int i = 0; i < 60; ++i) {
        const QString number = QString::number(i);
        venues << shared(Venue{.venueName = "Room " + number,
                               .location = "Leeds",
                               .contactFirstName = "Ann",
                               .contactLastName = number,
                               .contactEmail = LowerCaseText(i == 7    ? "N/A"
                                                             : i == 30 ? ""
                                                                       : number + "@room.uk"),
                               .contactPhone = "0113 " + number});
        wanted.recipients << "venue-" + venues.last()->key();
    }
    change([venues](Tour tour) {
        tour.savedVenues = venues;
        return tour;
    });
    const ContractReport report = resultOf(generator().generate(wanted));
    EXPECT_EQ(report.summary(), "Generated 58 of 60 documents. Room 7: \"VENUE EMAIL\" is empty.");
    EXPECT_EQ(report.left, QStringList({"venue-Room 30-Leeds", "venue-Room 7-Leeds"}));
    EXPECT_EQ(tour().documents.last()->content, "Room 59: Ann 59, 59@room.uk, 0113 59");
}

TEST_F(ContractGeneratorTest, WhoLacksSomethingIsNamedAndShownNext) {
    ContractOrder wanted = order("[VENUE_NAME], [RENTAL_DATES]", {hall, club, "venue-Gone-Bath"});
    wanted.form = withTyped({}, wanted.document.fields[1], club, "March 4");
    const ContractReport report = resultOf(generator().generate(wanted));
    EXPECT_EQ(report.summary(), "Generated 1 of 3 documents. Hall: \"RENTAL DATES\" is empty.");
    EXPECT_EQ(report.left, QStringList({"venue-Gone-Bath", hall}));
    EXPECT_EQ(contents(), "Club, March 4");
}

TEST_F(ContractGeneratorTest, NobodyGetsAnothersNameUnseen) {
    ContractOrder wanted = order("[VERANSTALTER], [VENUE_NAME]", {hall, club});
    wanted.form.texts["VERANSTALTER"] = "Clubhouse";
    EXPECT_TRUE(resultOf(generator().generate(wanted)).isComplete());
    wanted.form.texts["VERANSTALTER"] = "Club e. V.";
    const ContractReport report = resultOf(generator().generate(wanted));
    EXPECT_EQ(report.summary(), "Generated 1 of 2 documents. \"VERANSTALTER\" speaks of Club. Press again if that is "
                                "right for the others, too.");
    EXPECT_EQ(report.left, QStringList(hall));
    wanted.recipients = report.left;
    EXPECT_TRUE(resultOf(generator().generate(wanted)).isComplete()) << "now the user has seen it";
    EXPECT_EQ(contents(), "Clubhouse, Hall / Clubhouse, Club / Club e. V., Club / Club e. V., Hall");
}

TEST_F(ContractGeneratorTest, SaysWhyOneWasNotMade) {
    ContractOrder wanted = order("[FEE] for [VENUE_NAME]", {"venue-Gone-Bath", hall});
    const ContractReport report = resultOf(generator().generate(wanted));
    EXPECT_EQ(report.summary(), "Generated 0 of 2 documents. A recipient is no longer among those of the tour.");
    wanted.recipients = {hall};
    EXPECT_EQ(resultOf(generator().generate(wanted)).summary(), "Generated 0 of 1 document. Hall: \"FEE\" is empty.");
    wanted.form.texts["FEE"] = "100";
    EXPECT_TRUE(resultOf(generator().generate(wanted)).isComplete());
    EXPECT_EQ(contents(), "100 for Hall");
}

TEST_F(ContractGeneratorTest, TheSameContractIsNotMadeTwiceInARow) {
    ContractOrder wanted = order("[FEE] for [VENUE_NAME]", {hall});
    wanted.form.texts["FEE"] = "100";
    const auto isRepeated = [&] { return ::isRepeated(wanted, scope.read(contractGeneratorProvider(tourId)), tour()); };
    EXPECT_FALSE(isRepeated());
    const auto make = [&] { ASSERT_TRUE(resultOf(generator().generate(wanted)).isComplete()); };
    make();
    EXPECT_TRUE(isRepeated());
    wanted.form.texts["FEE"] = "120";
    EXPECT_FALSE(isRepeated());
    make();
    EXPECT_TRUE(isRepeated());
    change([](Tour tour) { return withoutPaper(tour, keyOf(*tour.documents.last())); });
    EXPECT_FALSE(isRepeated()) << "it was deleted";
    make();
    scope.write(lastSyncTimestampProvider, clock->instant());
    EXPECT_FALSE(isRepeated()) << "others may have changed what it says";
}

TEST_F(ContractGeneratorTest, TheWebServiceWritesTheBuiltInOnes) {
    const ContractTemplate document = builtInContracts()[1].subCategories[0].documents[0];
    ContractOrder wanted{.document = document, .category = "Venues", .recipients = {hall}};
    wanted.form.texts = {{"EFFECTIVE_DATE", "2026-01-05"}, {"ARTIST_FEE_STRUCTURE", "$2,500 guarantee"}};
    EXPECT_TRUE(resultOf(generator().generate(wanted)).isComplete());
    EXPECT_TRUE(contents().contains("$2,500 guarantee"));
    EXPECT_TRUE(contents().contains("Hall, Leeds"));

    service.fail("*", {.status = 400});
    EXPECT_TRUE(resultOf(generator().generate(wanted)).summary().contains("The web service could not write it: "));
    EXPECT_EQ(tour().documents.size(), 1);
}

TEST_F(ContractGeneratorTest, WhatWasMadeBeforeItIsStoppedStays) {
    const auto report = generator().generate(order("[VENUE_NAME]", {hall, club}));
    scope.notifier(contractWorkProvider(tourId)).stop();
    EXPECT_EQ(resultOf(report).summary(), "Generated 1 of 2 documents.");
    EXPECT_EQ(resultOf(report).left, QStringList(club));
}

} // namespace
