#include "features/contracts/providers/contract_draft_notifier.h"

#include "features/contracts/domain/custom_templates.h"
#include "features/itinerary/itinerary_fixture.h"
#include "features/work/providers/unsaved_work.h"

namespace {

class ContractDraftNotifierTest : public ItineraryFixture {
protected:
    void SetUp() override {
        open({show(3, "Hall", "Leeds"), show(4, "Club", "York"), show(5, "Barn", "Hull"), show(6, "Mill", "Bath")});
    }
    ContractDraftNotifier &contract() { return scope.notifier(contractDraftProvider(tourId)); }
    ContractDraft draft() { return scope.read(contractDraftProvider(tourId)); }
    QStringList contents() {
        QStringList contents;
        for (const auto &each : tour().documents) contents << each->content;
        return contents;
    }
};

TEST_F(ContractDraftNotifierTest, WhoGotNoneStaysChosenWithWhatWasTyped) {
    const QString content = "[FEE] for [VENUE_NAME]";
    contract().chooseRecipients({"venue-Gone-Bath", "venue-Hall-Leeds"});
    contract().choose("Mine", "Deals",
                      ContractTemplate{.name = "Deal", .content = content, .fields = fieldsIn(content)});
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty()) << "nothing is typed yet";
    contract().type("FEE", "$500");

    EXPECT_EQ(resultOf(contract().generate()).made, 1);
    EXPECT_EQ(draft().recipients, QStringList("venue-Gone-Bath"));
    EXPECT_EQ(draft().form.texts["FEE"], "$500");
    EXPECT_FALSE(scope.read(unsavedWorkProvider).isEmpty());

    contract().chooseRecipients({"venue-Hall-Leeds"});
    EXPECT_EQ(draft().form.texts["FEE"], "$500") << "also for others";
    contract().choose("Mine", "Deals",
                      ContractTemplate{.name = "Deal", .content = content, .fields = fieldsIn(content)});
    EXPECT_TRUE(resultOf(contract().generate()).isComplete());
    EXPECT_EQ(draft(), ContractDraft());
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty());
}

TEST_F(ContractDraftNotifierTest, ATextThatSpeaksOfOneIsToldOnce) {
    const QString content = "[VENUE_NAME], [DATUM], [ORT]";
    contract().chooseRecipients({"venue-Hall-Leeds", "venue-Club-York", "venue-Barn-Hull", "venue-Mill-Bath"});
    contract().choose("Mine", "Deals",
                      ContractTemplate{.name = "Deal", .content = content, .fields = fieldsIn(content)});
    contract().type("DATUM", "6.3.2026");
    contract().type("ORT", "Bath");
    const ContractReport report = resultOf(contract().generate());
    EXPECT_EQ(contents(), QStringList("Mill, 6.3.2026, Bath"));
    EXPECT_TRUE(report.problem.startsWith("\"DATUM\" and \"ORT\" speak of Mill."));
    EXPECT_EQ(draft().warning, report.problem);

    contract().type("DATUM", "3.3.2026"); // for the one who is shown now
    EXPECT_EQ(draft().warning, "");
    EXPECT_EQ(resultOf(contract().generate()).made, 1);
    EXPECT_EQ(contents().last(), "Hall, 3.3.2026, Bath");
    EXPECT_TRUE(resultOf(contract().generate()).isComplete()) << "he leaves it so";
    EXPECT_EQ(contents().size(), 4);
}

TEST_F(ContractDraftNotifierTest, WhoHasHisContractGetsNoSecondOneAfterARestart) {
    const ContractTemplate rider = builtInContracts()[1].subCategories[0].documents[1];
    contract().chooseRecipients({"venue-Hall-Leeds", "venue-Club-York"});
    contract().choose("Mine", "Deals", rider);
    contract().type("SOUND_SYSTEM_SPECS", "Loud");
    service.fail("POST /wp-json/velquarin-proxy/v1/gemini", {.held = true});
    const auto generating = contract().generate();
    ASSERT_TRUE(runUntil([this] { return service.held() == 1; }));
    service.release();
    ASSERT_TRUE(runUntil([this] { return tour().documents.size() == 1 && service.held() == 1; }));
    const auto kept = scope.notifier(unsavedWorkProvider).find<ContractDraft>("contract/" + tourId);
    ASSERT_TRUE(kept);
    EXPECT_EQ(kept->recipients, QStringList("venue-Club-York"));
    service.heal();
    EXPECT_TRUE(resultOf(generating).isComplete());
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty());
}

} // namespace
