#include "features/promotion/presentation/promote_tab_page.h"

#include "features/navigation/providers/navigation_providers.h"
#include "features/papers/tab_page_fixture.h"
#include "features/papers/widgets/document_text.h"
#include "features/promotion/domain/media_outlets.h"
#include "features/promotion/providers/release_draft.h"
#include "features/shared/widgets/delta_edit.h"
#include "features/tours/domain/press_release.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/work/providers/unsaved_work.h"
#include "support/paper.h"

namespace {

const QString model = "POST /wp-json/velquarin-proxy/v1/gemini";

class PromoteTabPageTest : public TabPageFixture<PromoteTabPage> {
protected:
    void openPage(std::function<void(Tour &)> edit = {}) {
        open({show(3, "Hall", "Leeds, UK"), show(4, "Club", "York, UK")}, [&edit](Tour &tour) {
            tour.name = "North";
            if (edit) edit(tour);
        });
        showPage();
    }
    QString nextStop() { // of the Tab key
        QTest::keyClick(window.focusWidget(), Qt::Key_Tab);
        return window.focusWidget()->accessibleName();
    }
    static Shared<SavedPressRelease> release(int id, const QString &title) {
        return shared(SavedPressRelease{.id = id,
                                        .title = title,
                                        .content = "**News**\n\nCome.",
                                        .createdAt = DateTime(QDate(2026, 2, id), QTime(9, 30))});
    }
    static Shared<MediaOutlet> outlet(const QString &name, const QString &type, const QString &source,
                                      const QString &email, const QString &status = {}) {
        return shared(MediaOutlet{.name = name,
                                  .type = type,
                                  .description = "Daily paper with a Friday arts section",
                                  .location = "Leeds, UK",
                                  .searchSource = source,
                                  .contactFirstName = email.isEmpty() ? "N/A" : "Helen",
                                  .contactLastName = "Marsh",
                                  .email = email,
                                  .contactStatus = status});
    }
};

TEST_F(PromoteTabPageTest, APressReleaseIsWrittenAndEdited) {
    openPage();
    screenshot("promote_empty", window, {{1000, 800}});
    EXPECT_FALSE(button("New Press Release"));
    press("Create Press Release");
    screenshot("release_creator", window, {{1200, 1000}, {400, 1300}});
    type("Contact Email", "press at north");
    type("Contact Phone", "0113");
    type("Custom Press Release Guidance", "The new single");
    EXPECT_TRUE(says("Please enter a valid email address"));
    EXPECT_TRUE(says("Please enter a valid phone number with country code"));
    press("Generate Press Release");
    EXPECT_TRUE(says("\"press at north\" isn't an email address. Please correct \"Contact Email\" first."));
    screenshot("release_not_written", window, {{1200, 1000}, {400, 1300}});
    type("Contact Email", "press@north.example");
    service.fail(model, {.held = true});
    press("Generate Press Release");
    EXPECT_TRUE(button("Generate Press Release")->isBusy() && button("Stop Writing"));
    screenshot("release_writing", window, {{1200, 1000}, {400, 1300}});
    service.heal();
    ASSERT_TRUE(runUntil([this] { return button("New Press Release"); })) << "the creator closes by itself";
    EXPECT_EQ(tour().mediaContactPhone, "0113");
    screenshot("promote_releases", window, {{1000, 800}, {400, 800}});

    choose("Press Release for North - Mar 1, 2026");
    press("Edit");
    ASSERT_TRUE(runUntil([this] { return findShown<DeltaEdit>(window); }));
    screenshot("edit_release", window, dialogSizes);
    findShown<DeltaEdit>(window)->setFocus();
    QTest::keyClicks(findShown<DeltaEdit>(window), "Soon: ");
    press("Save Changes");
    ASSERT_TRUE(runUntil([this] { return tour().savedPressReleases[0]->content.contains("Soon: "); }));
    press("Preview");
    screenshot("preview_release", window, dialogSizes);
    const auto *page = findShown<DocumentText>(window);
    ASSERT_TRUE(page);
    EXPECT_TRUE(page->toPlainText().startsWith("Soon: "));
    EXPECT_FALSE(page->toPlainText().contains('<')) << page->toPlainText();
    const QTemporaryDir folder;
    machine.fileDialogs->chosen = {folder.filePath("release.pdf")};
    press("Download PDF");
    ASSERT_TRUE(runUntil([this] { return says("Document downloaded successfully."); }));
    QFile file(folder.filePath("release.pdf"));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString printed = textOf(file.readAll());
    EXPECT_TRUE(printed.contains("Soon: ") && !printed.contains('<')) << printed;
}

TEST_F(PromoteTabPageTest, AReleaseThatIsReadyClosesItsFormAlsoOnANewPage) {
    openPage();
    press("Create Press Release");
    service.fail(model, {.held = true});
    press("Generate Press Release");
    showPage(); // another tour was open meanwhile
    EXPECT_TRUE(button("Stop Writing") && button("Cancel"));
    service.heal();
    EXPECT_TRUE(runUntil([this] { return button("New Press Release") && !button("Cancel"); }));
}

TEST_F(PromoteTabPageTest, WhatAReleaseIsToBeAboutWaitsForItsUser) {
    openPage();
    press("Create Press Release");
    choose("Specific Show");
    type("Custom Press Release Guidance", "The new single");
    showPage();
    EXPECT_TRUE(findShown<DropdownField>(window, "Show"));
    ASSERT_TRUE(findShown<QTextEdit>(window, "Custom Press Release Guidance"));
    EXPECT_EQ(findShown<QTextEdit>(window, "Custom Press Release Guidance")->toPlainText(), "The new single");

    const ReleaseDraft written = scope.read(releaseDraftProvider(tourId));
    signIn(local_service::ownerEmail);
    EXPECT_EQ(scope.read(releaseDraftProvider(tourId)), ReleaseDraft());
    resultOf(scope.notifier(authStateProvider).logout());
    signIn(local_service::secondOwnerEmail);
    EXPECT_EQ(scope.read(releaseDraftProvider(tourId)), written);
    showPage();
    press("Cancel");
    EXPECT_TRUE(scope.read(unsavedWorkProvider).isEmpty());
    showPage();
    EXPECT_TRUE(button("Create Press Release"));
}

TEST_F(PromoteTabPageTest, OutletsAreFoundAndJoinTheCampaign) {
    openPage();
    choose("Media outreach");
    EXPECT_FALSE(button("Find Media Outlets")->isEnabled());
    pick("Select Venues", 0);
    choose("Include surrounding areas");
    type("Radius", "60");
    screenshot("media_search", window, {{1200, 900}, {400, 1000}});
    service.fail(model, {.held = true});
    press("Find Media Outlets");
    EXPECT_TRUE(button("Cancel"));
    screenshot("media_searching", window, {{1200, 900}, {400, 1000}});
    service.heal();
    ASSERT_TRUE(runUntil([this] { return says("Discovered Media Results") && button("Find More Media Outlets"); }));
    EXPECT_TRUE(service.requests(model).last().json()[u"prompt"].toString().contains("within 60 km"));
    choose("Newspapers");
    press("Add to campaign");
    ASSERT_TRUE(runUntil([this] { return button("Remove from campaign") && button("Fetch Emails (1)"); }));
    press("Fetch Emails (1)");
    ASSERT_TRUE(runUntil([this] { return button("Email All"); }));
    EXPECT_FALSE(button("Fetch Emails (1)"));

    choose("By Location");
    service.forgetRequests();
    service.fail(model, {.held = true});
    for (const char *place : {"Dublin", "Cork"}) { // the first one is still searched
        type("Search by Location (e.g., \"Dublin, Ireland\")", place);
        QTest::keyClick(window.focusWidget(), Qt::Key_Return);
        ASSERT_TRUE(runUntil([this] { return button("Find Media Outlets")->isBusy() && service.held() > 0; }));
    }
    runPending();
    EXPECT_EQ(service.requests(model).size(), 1);
}

TEST_F(PromoteTabPageTest, ShowsTheCampaign) {
    openPage([](Tour &tour) {
        tour.savedPressReleases << release(3, "Press Release for Hall - Mar 3, 2026")
                                << release(2, "Press Release for North - Feb 2, 2026");
        tour.savedMedia << outlet("Leeds Courier", "Newspaper", "Hall", "music@courier.example", "contacted")
                        << outlet("The Leeds Weekly", "Newspaper", "Hall", "press@weekly.example")
                        << outlet("Radio Leeds", "Radio Station", "Hall", "")
                        << outlet("York Gig Guide", "Online Outlet", "York, UK", "hello@gigs.example");
        MediaOutlet other = *outlet("Leeds After Dark", "Magazine", "Hall", "");
        other.savedToCampaign = false;
        MediaOutlet nameOnly = *outlet("Leeds TV", "TV Station", "Hall", "news@tv.example");
        nameOnly.email.reset();
        tour.savedMedia << shared(other) << shared(nameOnly);
    });
    screenshot("promote_page", window, {{1200, 900}, {400, 900}});
    choose("Press Release for Hall - Mar 3, 2026");
    screenshot("promote_release_open", window, {{1200, 900}, {400, 900}});
    choose("Media outreach");
    screenshot("media_outreach", window, {{1200, 1300}, {400, 1800}});
    window.resize(1200, 1300); // rows out of sight aren't there
    type("Search media…", "york");
    EXPECT_TRUE(says("York Gig Guide"));
    EXPECT_FALSE(says("The Leeds Weekly"));
    type("Search media…", "nobody");
    EXPECT_TRUE(says("No media outlets match your search or filter."));
    type("Search media…", "");
    EXPECT_TRUE(button("Fetch Emails for Outlets (2 missing)"));
    choose("Template");
    screenshot("media_template", window, {{1200, 1100}, {400, 1300}});

    scope.write(selectedTabIndexProvider, 2);
    runPending();
    EXPECT_TRUE(says("Press Release for North - Feb 2, 2026")) << "whoever comes back begins with the releases";
}

TEST_F(PromoteTabPageTest, TheTabKeyFollowsTheEye) {
    openPage([](Tour &tour) { tour.savedPressReleases << release(2, "Press Release for North - Feb 2, 2026"); });
    press("New Press Release");
    findShown<QAbstractButton>(window, "Press releases")->setFocus();
    EXPECT_EQ(nextStop(), "Close editor");
    EXPECT_EQ(nextStop(), "Entire Tour");
    press("Cancel");
    EXPECT_TRUE(window.focusWidget() && window.focusWidget()->isVisible());
    choose("Media outreach");
    findShown<QAbstractButton>(window, "Media outreach")->setFocus();
    EXPECT_EQ(nextStop(), "By Venue");
    EXPECT_EQ(nextStop(), "Select Venues");
}

TEST_F(PromoteTabPageTest, GuestsSeeWhatTheyMay) {
    open({show(3, "Hall", "Leeds, UK")},
         [](Tour &tour) { tour.savedMedia << outlet("Echo", "Newspaper", "Hall", ""); });
    scope.provide(tourRightsProvider(tourId),
                  {.views = {.managesMedia = false, .editsTemplates = false}, .isReadOnly = true});
    put(new PromoteTabPage(scope, tourId));
    EXPECT_FALSE(button("Create Press Release"));
    choose("Media outreach");
    EXPECT_TRUE(says("You do not have permission to manage media contacts."));
    EXPECT_FALSE(button("Fetch Emails (1)"));
    choose("Template");
    EXPECT_TRUE(says("You do not have permission to view or edit email templates."));
}

} // namespace
