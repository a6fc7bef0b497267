#include "features/settings/presentation/default_templates_screen.h"

#include "core/widgets/column.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/delta_edit.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/providers/tour_repository_provider.h"
#include "support/dialog_fixture.h"

using namespace local_service;

namespace {

class DefaultTemplatesScreenTest : public DialogFixture {
protected:
    void SetUp() override {
        signInAndSync(ownerEmail);
        columnIn(&window);
        scope.watch(defaultTemplatesScreenVisibleProvider, &window, [this](bool isOpen) {
            delete screen;
            if (isOpen) window.layout()->addWidget(screen = new DefaultTemplatesScreen(scope));
        });
        open();
    }
    void open() {
        scope.write(defaultTemplatesScreenVisibleProvider, true);
        runPending();
    }
    bool isOpen() { return scope.read(defaultTemplatesScreenVisibleProvider); }
    DeltaEdit *editor() { return findShown<DeltaEdit>(window); }
    void write(const QString &text) {
        editor()->selectAll();
        QTest::keyClicks(editor(), text);
        clock->advance(std::chrono::seconds(1)); // it is taken over after a moment
    }
    QString own(EmailKind kind) {
        return (scope.read(settingsProvider).value().*ownTemplate(kind, false)).value_or(QString());
    }
    int toursWith(EmailKind kind, const QString &text) {
        int count = 0;
        for (const auto &tour :
             resultOf(scope.read(tourRepositoryProvider)->getTours(scope.read(signedInUserIdProvider))))
            if (const auto note = noteTitled(tour->notes, templateNoteTitle(kind)))
                count += note->content.contains(text);
        return count;
    }
    QPointer<QWidget> screen;
};

TEST_F(DefaultTemplatesScreenTest, NewTextsReachAllToursOrOnlyNewOnes) {
    EXPECT_TRUE(says("Manager Mode"));
    EXPECT_TRUE(editor()->toPlainText().contains("We're booking a tour"));
    write("Dear all");
    press("Media Outreach");
    EXPECT_TRUE(editor()->toPlainText().contains("handling press"));
    screenshot("default-templates", window, {{1400, 900}, {400, 800}});
    press("Save Changes");
    screenshot("default-templates-apply", window, {{1000, 700}, {400, 700}});
    press("Cancel");
    EXPECT_EQ(own(EmailKind::Booking), "");

    press("Save Changes");
    press("Future Only");
    ASSERT_TRUE(runUntil([this] { return says("Templates saved successfully") && !isOpen(); }));
    EXPECT_TRUE(own(EmailKind::Booking).contains("Dear all"));
    EXPECT_EQ(toursWith(EmailKind::Booking, "Dear all"), 0);
    EXPECT_EQ(toursWith(EmailKind::Media, "handling press"), 5) << "they go on with what they had";

    open();
    EXPECT_TRUE(editor()->toPlainText().contains("Dear all"));
    press("Save Changes");
    press("Apply to All");
    ASSERT_TRUE(runUntil([this] { return !isOpen(); }));
    EXPECT_EQ(toursWith(EmailKind::Booking, "Dear all"), 5);
}

TEST_F(DefaultTemplatesScreenTest, AGuestReadsThatHisHostsTemplatesLastForHisVisit) {
    signInAndSync(guestEmail);
    enterAccount(scope, scope.read(signedInUserProvider)->mainAccounts.first().id);
    scope.write(defaultTemplatesScreenVisibleProvider, false);
    open();
    write("Dear all");
    press("Save Changes");
    EXPECT_TRUE(runUntil([this] { return says("Templates saved until you leave this account") && !isOpen(); }));
    enterAccount(scope);
    EXPECT_FALSE(own(EmailKind::Booking).contains("Dear all"));
}

TEST_F(DefaultTemplatesScreenTest, WhatIsTypedStaysUntilItIsSaved) {
    editor()->undo();
    EXPECT_TRUE(editor()->toPlainText().contains("We're booking a tour")) << "that was not typed";
    write("Dear all");
    resultOf(scope.notifier(settingsProvider).setIsArtistBooking(true));
    runPending();
    EXPECT_TRUE(says("Manager Mode") && editor()->toPlainText().contains("Dear all"));
    press("Back");
    EXPECT_FALSE(isOpen());
    press("Continue Editing");
    ASSERT_TRUE(screen);
    EXPECT_TRUE(says("Manager Mode") && editor()->toPlainText().contains("Dear all"));
    press("Back");
    EXPECT_FALSE(button("Discard Changes")) << "a message about a page that has gone";
    press("Continue Editing");

    machine.preferences->failure = "the disk is full";
    press("Save Changes");
    press("Apply to All");
    EXPECT_TRUE(runUntil([this] { return says("Error saving templates: the disk is full"); }));
    EXPECT_TRUE(isOpen() && editor()->toPlainText().contains("Dear all"));

    runPending();
    press("Reset Defaults");
    press("Reset to Defaults");
    EXPECT_TRUE(editor()->toPlainText().contains("We're booking a tour"));
    press("Back");
    EXPECT_FALSE(button("Continue Editing") || button("Discard Changes")) << "that is what is stored";
}

TEST_F(DefaultTemplatesScreenTest, WhatIsTypedOnTheReopenedPageWhileToursAreReadStays) {
    write("Dear all");
    service.fail("GET tours/{}", {.held = true, .times = 1});
    press("Save Changes");
    press("Future Only");
    ASSERT_TRUE(runUntil([this] { return service.held() > 0; }));
    press("Back");
    press("Continue Editing");
    write("Dear friends");
    service.release();
    ASSERT_TRUE(runUntil([this] { return !isOpen(); }));
    EXPECT_TRUE(own(EmailKind::Booking).contains("Dear all"));
    runPending();
    open();
    EXPECT_TRUE(editor()->toPlainText().contains("Dear friends"));
}

TEST_F(DefaultTemplatesScreenTest, AnEmptiedOneMeansTheBuiltInTextOnceItIsSaved) {
    write("Dear all");
    editor()->selectAll();
    QTest::keyClick(editor(), Qt::Key_Backspace);
    clock->advance(std::chrono::seconds(1));
    runPending();
    EXPECT_EQ(editor()->toPlainText(), "");
    press("Save Changes");
    press("Future Only");
    ASSERT_TRUE(runUntil([this] { return !isOpen(); }));
    EXPECT_EQ(own(EmailKind::Booking), "");
    runPending();
    ASSERT_FALSE(screen);
    open();
    EXPECT_TRUE(editor()->toPlainText().contains("We're booking a tour"));
}

TEST_F(DefaultTemplatesScreenTest, ATemplateThatWasChangedElsewhereIsNotReplacedByItsOldText) {
    const auto changeElsewhere = [this](EmailKind kind, const QString &text) {
        AppSettings settings = scope.read(settingsProvider).value();
        settings.*ownTemplate(kind, false) = text;
        resultOf(scope.notifier(settingsProvider).saveAllSettings(settings));
    };
    write("Dear all");
    press("Back");
    changeElsewhere(EmailKind::Media, "<p>Dear press</p>");
    press("Continue Editing");
    press("Media Outreach");
    EXPECT_EQ(editor()->toPlainText(), "Dear press");
    changeElsewhere(EmailKind::Contract, "<p>Please sign</p>");
    press("Save Changes");
    press("Future Only");
    ASSERT_TRUE(runUntil([this] { return !isOpen(); }));
    EXPECT_TRUE(own(EmailKind::Booking).contains("Dear all"));
    EXPECT_EQ(own(EmailKind::Media), "<p>Dear press</p>");
    EXPECT_EQ(own(EmailKind::Contract), "<p>Please sign</p>");
}

} // namespace
