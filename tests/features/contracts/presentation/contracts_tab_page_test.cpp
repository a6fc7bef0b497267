#include "features/contracts/presentation/contracts_tab_page.h"

#include "core/platform/atomic_file.h"
#include "features/contracts/providers/contract_draft_notifier.h"
#include "features/contracts/widgets/contract_card.h"
#include "features/papers/tab_page_fixture.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/delta_edit.h"
#include "features/shared/widgets/toasts.h"
#include "features/tours/domain/saved_document.h"
#include "features/tours/domain/venue.h"
#include "features/work/providers/unsaved_work.h"

namespace {

class ContractsTabPageTest : public TabPageFixture<ContractsTabPage> {
protected:
    void openPage(const QList<SavedDocument> &contracts = {}) {
        open({show(3, "Hall", "Leeds, UK"), show(4, "Club", "York, UK")}, [&contracts](Tour &tour) {
            Venue hall = *tour.savedVenues[0];
            hall.contactEmail = LowerCaseText("sam@hall.example");
            hall.contactFirstName = "Sam";
            tour.savedVenues[0] = shared(hall);
            for (const SavedDocument &contract : contracts) tour.documents << shared(contract);
        });
        showPage();
    }
    static SavedDocument contract(qint64 id, const QString &name, const QString &venue, const QString &status) {
        return {.id = id,
                .documentName = name,
                .createdAt = DateTime(QDate(2026, 2, int(id))),
                .content = "The [FEE] is **due** on the night.",
                .clientId = venue + "-" + (venue == "Hall" ? "Leeds, UK" : "York, UK"),
                .clientName = venue,
                .clientType = "venue",
                .isSigned = status == "signed",
                .issuedStatus = status};
    }
    void beginContract() {
        press("Generate First Contract");
        pick("Recipients", 1);
        pick("Select Category", 0);
        pick("Select Sub-Category", 0);
        pick("Select Document", 0);
    }
};

TEST_F(ContractsTabPageTest, ShowsWhatIsSignedAndAwaited) {
    openPage({contract(1, "Performance Agreement", "Hall", "signed"), contract(2, "Technical Rider", "Hall", "issued"),
              contract(3, "Hospitality Rider", "Hall", "not_issued"), contract(4, "Deal Memo", "Club", "executed")});
    EXPECT_TRUE(says("3 documents") && says("1 document"));
    EXPECT_TRUE(button("Email All Documents"));
    screenshot("contracts_page", window, {{1200, 900}, {400, 900}});
    type("Search contracts…", "club");
    EXPECT_TRUE(says("Deal Memo"));
    EXPECT_FALSE(says("Technical Rider"));
    EXPECT_FALSE(button("Email")) << "the club has no address";
}

TEST_F(ContractsTabPageTest, AContractIsWrittenForAVenue) {
    openPage();
    screenshot("contracts_page_empty", window, {{1000, 800}});
    beginContract();
    EXPECT_TRUE(says(noLegalAdvice));
    screenshot("contract_creator", window, {{1200, 1500}, {400, 2300}});
    EXPECT_TRUE(says("Still to be filled in: Effective Date of Agreement, Artist Fee"));
    EXPECT_FALSE(button("Generate && Save")->isEnabled());
    auto *documents = findShown<DropdownField>(window, "Select Document");
    documents->setFocus();
    QTest::keyClick(documents, Qt::Key_Tab);
    EXPECT_TRUE(isNamed(*QApplication::focusWidget(), "Effective Date of Agreement"));
    type("Artist Fee", "$500");
    QTest::mouseClick(findShown<QLineEdit>(window, "Effective Date of Agreement"), Qt::LeftButton);
    runPending();
    screenshot("contract_creator_date", window, {{1000, 900}});
    press("OK");
    ASSERT_TRUE(button("Generate && Save")->isEnabled());
    button("Generate && Save")->setFocus();
    press("Generate && Save");
    ASSERT_TRUE(runUntil([this] { return says("Generated 1 of 1 document successfully."); }));
    ASSERT_TRUE(runUntil([this] { return tour().documents.size() == 1 && button("Preview"); }));
    EXPECT_TRUE(tour().documents.first()->content.contains("Hall, Leeds, UK"));
    EXPECT_TRUE(tour().documents.first()->content.contains("3 March 2026"));
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty());
    EXPECT_FALSE(field("Artist Fee"));
    EXPECT_TRUE(findShown<ContractCard>(window)->isAncestorOf(QApplication::focusWidget()));
}

TEST_F(ContractsTabPageTest, TheFormShowsTheOneOfABatchWhoLacksSomething) {
    openPage();
    press("Generate First Contract");
    auto &contract = scope.notifier(contractDraftProvider(tourId));
    contract.chooseRecipients({"venue-Hall-Leeds, UK", "venue-Club-York, UK"});
    for (const ContractCategory &category : builtInContracts())
        for (const ContractSubCategory &sub : category.subCategories)
            for (const ContractTemplate &document : sub.documents)
                if (document.file == "venue_hire_agreement.txt") contract.choose(category.name, sub.name, document);
    contract.type("RENTER_LEGAL_NAME", "Aurora");
    contract.type("RENTAL_FEE", "$900");
    runPending();
    const auto venue = [this] { return findShown<QLineEdit>(window, "Venue Legal Name & Address")->text(); };
    EXPECT_TRUE(says("Shown for Club. Name, address, contact and show dates are those of each recipient."));
    EXPECT_EQ(venue(), "Club, York, UK");
    type("Rental Dates & Times", "March 4, from noon");
    runPending();
    screenshot("contract_creator_batch", window, {{1200, 1300}, {400, 1800}});
    press("Generate && Save");
    ASSERT_TRUE(
        runUntil([this] { return says("Generated 1 of 2 documents. Hall: \"Rental Dates & Times\" is empty."); }));
    runPending();
    EXPECT_EQ(venue(), "Hall, Leeds, UK");
    EXPECT_TRUE(says("Still to be filled in: Rental Dates & Times"));
    type("Rental Dates & Times", "March 3, from noon");
    runPending();
    press("Generate && Save");
    ASSERT_TRUE(runUntil([this] { return tour().documents.size() == 2; }));
    EXPECT_TRUE(tour().documents[0]->content.contains("March 4, from noon"));
    EXPECT_TRUE(tour().documents[1]->content.contains("March 3, from noon"));
}

TEST_F(ContractsTabPageTest, ATextThatSpeaksOfOneRecipientIsToldOnce) {
    openPage({contract(1, "Deal Memo", "Club", "signed")});
    press("New Contract");
    auto &contract = scope.notifier(contractDraftProvider(tourId));
    contract.chooseRecipients({"venue-Hall-Leeds, UK", "venue-Club-York, UK"});
    const ContractCategory &venues = builtInContracts()[1];
    const auto &riders = venues.subCategories[0].documents;
    contract.choose(venues.name, venues.subCategories[0].name,
                    *std::ranges::find(riders, "artist_hospitality_rider.txt", &ContractTemplate::file));
    runPending();
    type("Number of People in the Touring Party", "12 people");
    field("Dressing Room")->setFocus();
    EXPECT_TRUE(says("Write a number such as 12"));
    type("Number of People in the Touring Party", "12");
    contract.type("DRESSING_ROOM_REQUIREMENTS", "The Club must be lockable");
    runPending();
    Button *create = button("Generate && Save");
    ASSERT_TRUE(isInReach(*create));
    const QPoint place = create->mapTo(&window, QPoint(20, 10));
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, place);
    ASSERT_TRUE(runUntil([this] { return says("Generated 1 of 2 documents."); }));
    ASSERT_TRUE(runUntil([this] { return button("Generate && Save"); }));
    runPending();
    ASSERT_EQ(window.childAt(place), create);
    const int interval = QApplication::doubleClickInterval();
    QApplication::setDoubleClickInterval(60'000); // on a busy machine, too
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, place);
    QApplication::setDoubleClickInterval(interval);
    EXPECT_FALSE(scope.read(contractWorkProvider(tourId)).isRunning);
    hideSnackBars(&window);
    runPending();
    EXPECT_TRUE(says("\"Dressing Room\" speaks of Club. Press again if that is right for the others, too."));
    screenshot("contract_creator_told", window, {{1200, 1300}, {400, 1800}});
    press("Generate && Save");
    EXPECT_TRUE(runUntil([this] { return tour().documents.size() == 3; }));
}

TEST_F(ContractsTabPageTest, WhatIsTypedWaitsForItsUser) {
    openPage();
    beginContract();
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty()) << "all of it was filled in";
    type("Artist Fee", "$500");
    showPage();
    ASSERT_TRUE(field("Artist Fee"));
    EXPECT_EQ(findShown<QLineEdit>(window, "Artist Fee")->text(), "$500");
    EXPECT_TRUE(says("Still to be filled in: Effective Date of Agreement"));
    EXPECT_FALSE(scope.read(unsavedWorkProvider).isEmpty());

    const ContractDraft written = scope.read(contractDraftProvider(tourId));
    signIn(local_service::ownerEmail);
    EXPECT_EQ(scope.read(contractDraftProvider(tourId)), ContractDraft());
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty()) << "nothing is left to ask about";
    resultOf(scope.notifier(authStateProvider).logout());
    signIn(local_service::secondOwnerEmail);
    EXPECT_EQ(scope.read(contractDraftProvider(tourId)), written);

    showPage();
    press("Discard");
    findShown<QAbstractButton>(*CustomAppDialog::around(QApplication::focusWidget()), "Discard")->click();
    runPending();
    EXPECT_EQ(scope.read(contractDraftProvider(tourId)), ContractDraft());
    EXPECT_FALSE(field("Artist Fee"));
}

TEST_F(ContractsTabPageTest, WhatWasWrittenIntoAContractOutlastsTheProgram) {
    openPage({contract(1, "Deal Memo", "Hall", "not_issued")});
    const auto write = [this](const QString &words) {
        press("Edit");
        ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
        QTest::keyClicks(findShown<DeltaEdit>(window), words);
        clock->advance(std::chrono::seconds(1));
    };
    write("First. ");
    CustomAppDialog::closeAll(&window); // as the end of the program does
    change([](Tour tour) {
        SavedDocument other = *tour.documents.first();
        other.content += "\n\nDoors: 7 pm";
        tour.documents.first() = shared(other);
        return tour;
    });
    write("Second. ");
    EXPECT_TRUE(button("Discard Changes"));
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return tour().documents.first()->content.contains("Second. First. The"); }));
    EXPECT_TRUE(tour().documents.first()->content.contains("Doors: 7 pm")) << "written elsewhere since";
    EXPECT_TRUE(runUntil([this] { return scope.read(unsavedWorkProvider).isEmpty(); }));

    write("Third. ");
    auto *text = findShown<DeltaEdit>(window);
    QWidget *const dialog = CustomAppDialog::around(text);
    QTest::mouseClick(window.windowHandle(), Qt::LeftButton, {}, dialog->mapTo(&window, QPoint(3, 3)));
    press("Cancel");
    EXPECT_TRUE(text->hasFocus()) << "a click beside it takes the keyboard from nobody";
    CustomAppDialog::discardInput(&window); // as the user confirms when he closes the window
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty());
}

TEST_F(ContractsTabPageTest, WhatTheDiskRefusesIsThereWhenTheContractIsEditedAgain) {
    openPage({contract(1, "Deal Memo", "Hall", "not_issued")});
    press("Edit");
    ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
    QTest::keyClicks(findShown<DeltaEdit>(window), "New. ");
    beforeFileWrite = [](const QString &path) {
        if (path.endsWith("tour.json")) throw FileError("The disk is full");
    };
    press("Save Changes");
    EXPECT_TRUE(runUntil([this] { return says("The disk is full"); }));
    beforeFileWrite = [](const QString &) {};
    press("Edit");
    ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
    press("Save Changes");
    EXPECT_TRUE(runUntil([this] { return tour().documents.first()->content.contains("New. The"); }));
}

TEST_F(ContractsTabPageTest, EditingASignedContractTakesTheSignatureOff) {
    openPage({contract(1, "Deal Memo", "Hall", "signed")});
    press("Edit");
    EXPECT_TRUE(says("Edit Signed Document?"));
    findShown<Button>(window, [](const Button &each) { return each.text() == "Edit"; })->click();
    ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
    screenshot("edit_contract", window, dialogSizes);
    press("Save Changes");
    EXPECT_TRUE(tour().documents.first()->isSigned) << "nothing was changed";

    press("Edit");
    findShown<Button>(window, [](const Button &each) { return each.text() == "Edit"; })->click();
    ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
    findShown<DeltaEdit>(window)->setFocus();
    QTest::keyClicks(findShown<DeltaEdit>(window), "Now ");
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return !tour().documents.first()->isSigned; }));
    EXPECT_TRUE(tour().documents.first()->content.contains("<strong>due</strong>"))
        << tour().documents.first()->content;
    EXPECT_TRUE(button("Sign"));
}

TEST_F(ContractsTabPageTest, WithoutASignatureNothingIsSigned) {
    openPage({contract(1, "Deal Memo", "Hall", "not_issued")});
    press("Sign");
    ASSERT_TRUE(runUntil([this] { return says("You haven't added a digital signature yet."); }));
    screenshot("no_signature", window, dialogSizes);
    press("Close");
    EXPECT_FALSE(tour().documents.first()->isSigned);
    press("Delete");
    EXPECT_TRUE(says("Delete Document?"));
}

} // namespace
