#include "features/contracts/widgets/contract_library.h"

#include "core/widgets/scroll_view.h"
#include "features/contracts/providers/custom_templates_notifier.h"
#include "features/shared/domain/document_text.h"
#include "features/shared/widgets/delta_edit.h"
#include "support/dialog_fixture.h"

namespace {

class ContractLibraryTest : public DialogFixture {
protected:
    void SetUp() override {
        signIn(local_service::ownerEmail);
        auto *column = new QVBoxLayout(&window);
        column->addWidget(new ScrollView(new ContractLibrary(scope)));
        runPending();
    }
    void tap(const QString &name) {
        auto *row = findShown<QAbstractButton>(window, name);
        ASSERT_TRUE(row) << name;
        row->click();
        runPending();
    }
    CustomTemplates templates() { return scope.read(customTemplatesProvider).value(); }
    QString shownText() {
        const auto *text = findShown<QTextEdit>(window);
        return text ? text->toPlainText() : QString();
    }
};

TEST_F(ContractLibraryTest, ShowsWhatABuiltInContractSays) {
    EXPECT_TRUE(says("6 contract types"));
    tap("Performance & Venue Agreements");
    screenshot("contract_library", window, dialogSizes);
    tap("Artist Hospitality Rider");
    EXPECT_TRUE(shownText().contains(" Venue Name And Date "));
    EXPECT_FALSE(button("Delete Contract"));
    screenshot("contract_preview", window, dialogSizes);
    press("Close dialog");
    tap("Artist Technical Rider");
    EXPECT_TRUE(shownText().contains(" Backline Gear List "));
}

TEST_F(ContractLibraryTest, ACategoryIsFilledRenamedAndEmptied) {
    press("Add custom contracts");
    press("Save");
    EXPECT_TRUE(says("Category / Folder name is compulsory! Please enter a category name."));
    type("Category", "Riders");
    type("Sub-Categories", "Food");
    press("Add Sub-Category");
    ASSERT_TRUE(runUntil([this] { return says("Add Custom Contract"); }));
    press("Save Contract");
    EXPECT_TRUE(says("Contract name is required to save contract."));
    type("Contract Name", "Menu");
    findShown<DeltaEdit>(window)->setFocus();
    QTest::keyClicks(findShown<DeltaEdit>(window), "[VENUE_NAME] cooks.");
    screenshot("contract_editor", window, dialogSizes);
    press("Save Contract");
    ASSERT_TRUE(runUntil([this] { return says("1 contract"); }));
    screenshot("contract_categories", window, dialogSizes);

    type("Category", "Hospitality");
    press("Edit Name");
    type("Sub-Category Name", "Meals");
    press("Rename");
    press("Cancel");
    ASSERT_TRUE(runUntil([this] { return findShown<QAbstractButton>(window, "Menu"); })) << "it begins open";
    EXPECT_EQ(templates().contracts.first()->parentCategory, "Hospitality");
    EXPECT_EQ(templates().contracts.first()->category, "Meals");
    screenshot("contract_library_own", window, dialogSizes);

    tap("Menu");
    EXPECT_EQ(shownText(), " Venue Name  cooks.");
    press("Edit");
    type("Contract Name", "Dinner");
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return findShown<QAbstractButton>(window, "Dinner"); }));
    EXPECT_EQ(templates().contracts.size(), 1);

    press("Delete Category");
    press("Delete");
    EXPECT_TRUE(runUntil([this] { return templates() == CustomTemplates(); }));
}

TEST_F(ContractLibraryTest, AFileBecomesAContract) {
    resultOf(scope.notifier(customTemplatesProvider).edit([](auto latest) {
        return withSubCategory(std::move(latest), "Mine", "Deals");
    }));
    runPending();
    tap("Mine");
    press("Add contract to Deals");
    const QString folder = machine.folders.temporary;
    const auto choose = [&](const QString &name, const QByteArray &content) {
        QDir().mkpath(folder);
        QFile file(folder + '/' + name);
        ASSERT_TRUE(file.open(QIODevice::WriteOnly));
        file.write(content);
        file.close();
        machine.fileDialogs->chosen = {file.fileName()};
        press("Import from File");
    };
    choose("old.txt", "The artist plays in the Caf\xe9");
    EXPECT_TRUE(runUntil([this] { return says("old.txt can't be imported: it is not UTF-8 text."); }));
    choose("broken.txt", QByteArray("\x00\x01", 2));
    EXPECT_TRUE(runUntil([this] { return says("broken.txt can't be imported: it holds no text"); }));
    machine.fileDialogs->chosen = {"/proc/self/mem"}; // can be opened, but not read
    press("Import from File");
    EXPECT_TRUE(runUntil([this] { return says("mem can't be imported: " + qt_error_string(EIO)); }));
    choose("House deal.v2.html", "<ol><li>Fee</li></ol><p>Net.</p><ol start=2><li>See clause 1</li></ol>");
    EXPECT_TRUE(runUntil([this] { return shownText() == "1. Fee\nNet.\n2. See clause 1"; }));
    const QString deal = "We agree on [FEE] * 50% deposit * rest.";
    choose("House deal.v2.txt", deal.toUtf8());
    ASSERT_TRUE(runUntil([&] { return shownText() == deal; }));
    press("Save Contract");
    ASSERT_TRUE(runUntil([this] { return templates().contracts.size() == 1; }));
    EXPECT_EQ(templates().contracts.first()->name, "House deal.v2");
    EXPECT_EQ(readDocument(templates().contracts.first()->content), Delta({{{{deal, {}}}, {}}}));
}

} // namespace
