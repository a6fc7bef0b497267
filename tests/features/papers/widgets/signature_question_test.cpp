#include "features/papers/widgets/signature_question.h"

#include "features/navigation/providers/navigation_providers.h"
#include "features/papers/domain/signatory.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/settings/providers/signature_provider.h"
#include "features/tours/domain/saved_document.h"
#include "support/dialog_fixture.h"

namespace {

class SignatureQuestionTest : public DialogFixture {
protected:
    SignatureQuestionTest() {
        signIn(local_service::ownerEmail);
        resultOf(scope.notifier(settingsProvider)
                     .setSignedContracts(withSigned({}, *contract, "tour_1", DateTime(), "Mara")));
    }
    Task<bool> ask(const QList<Shared<SavedDocument>> &contracts) {
        return askAboutSignatures(scope, &window, "tour_1", contracts);
    }
    bool isAsked() {
        return runUntil([this] { return button("Continue Unsigned"); });
    }
    const Shared<SavedDocument> contract = shared(SavedDocument{.id = 1, .documentName = "Deal", .isSigned = true});
};

TEST_F(SignatureQuestionTest, AsksWhenThePictureCantBeDrawn) {
    const QString drawn = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>";
    scope.provide(signatureProvider, drawn);
    EXPECT_TRUE(resultOf(ask({contract})));
    const std::pair<QString, const char *> cases[] = {{"", "You haven't added a digital signature yet."},
                                                      {"/gone.png", "You haven't added a digital signature yet."},
                                                      {"data:image/png;base64,AAAA", "can't be read."}};
    for (const auto &[picture, problem] : cases) {
        scope.provide(signatureProvider, picture);
        EXPECT_TRUE(resultOf(ask({shared(SavedDocument{.id = 2})}))) << "nobody has signed it";
        const auto left = ask({contract});
        ASSERT_TRUE(isAsked());
        EXPECT_TRUE(says(problem)) << picture.toStdString();
        screenshot("signature-question", window, dialogSizes);
        press("Cancel");
        EXPECT_FALSE(resultOf(left));
    }
    const auto goesOn = ask({contract});
    ASSERT_TRUE(isAsked());
    press("Continue Unsigned");
    EXPECT_TRUE(resultOf(goesOn));
    bool isAtSettings = false;
    scope.watch(settingsScreenVisibleProvider, &window, [&](bool on) { isAtSettings = on; });
    selectTour(scope, "tour_1");
    const auto draws = ask({contract});
    ASSERT_TRUE(isAsked());
    press("Go to Settings");
    EXPECT_FALSE(resultOf(draws));
    EXPECT_TRUE(runUntil([&] { return isAtSettings; }));
    EXPECT_EQ(scope.read(firstSettingsCategoryProvider), SettingsCategory::preferences);
    EXPECT_EQ(scope.read(activeTourIdProvider), "tour_1") << "they lie over his contract";
}

TEST_F(SignatureQuestionTest, NamesWhatOnlyOthersHaveSigned) {
    QList<Shared<SavedDocument>> contracts;
    for (const char *client : {"Hall", "Barn", "Club", "Mill", "Dome"})
        contracts << shared(SavedDocument{.id = 7, .documentName = "Deal", .clientName = client, .isSigned = true});
    const auto left = ask(contracts);
    ASSERT_TRUE(isAsked());
    EXPECT_TRUE(
        says("only somebody else has signed \"Deal\" for Hall, \"Deal\" for Barn, \"Deal\" for Club and 2 others."));
    EXPECT_FALSE(button("Go to Settings"));
    press("Cancel");
    EXPECT_FALSE(resultOf(left));
}

} // namespace
