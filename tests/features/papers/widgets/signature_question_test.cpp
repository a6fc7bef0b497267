#include "features/papers/widgets/signature_question.h"

#include "features/settings/providers/signature_provider.h"
#include "support/dialog_fixture.h"

namespace {

class SignatureQuestionTest : public DialogFixture {
protected:
    SignatureQuestionTest() { signIn(local_service::ownerEmail); }
};

TEST_F(SignatureQuestionTest, AsksOnlyWhenTheSignatureCantBeDrawn) {
    const QString drawn = "data:image/svg+xml,<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>";
    scope.provide(signatureProvider, drawn);
    EXPECT_TRUE(resultOf(askAboutSignature(scope, &window)));
    for (const QString missing : {"/gone.png", ""}) {
        scope.provide(signatureProvider, missing);
        const auto left = askAboutSignature(scope, &window);
        ASSERT_TRUE(runUntil([this] { return button("Continue Unsigned"); }));
        screenshot("signature-question", window, dialogSizes);
        press("Cancel");
        EXPECT_FALSE(resultOf(left));
    }
    const auto goesOn = askAboutSignature(scope, &window);
    press("Continue Unsigned");
    EXPECT_TRUE(resultOf(goesOn));
}

} // namespace
