#include "features/promotion/widgets/release_choice.h"

#include "features/tours/domain/press_release.h"
#include "support/dialog_fixture.h"

namespace {

TEST_F(DialogFixture, TheArrowKeysChooseTheLastOfManyReleases) {
    QList<Shared<SavedPressRelease>> releases;
    for (int i = 0; i < 70; ++i) releases << shared(SavedPressRelease{.title = QString("Release %1").arg(i)});
    const auto chosen = showPressReleaseSelectionModal(&window, releases);
    runPending();
    findShown<QRadioButton>(window, "Release 0")->setFocus();
    for (int i = 1; i < 70; ++i) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        runPending();
    }
    EXPECT_FALSE(QApplication::focusWidget()->visibleRegion().isEmpty());
    press("Select && Continue");
    EXPECT_EQ(resultOf(chosen), releases.last());
}

} // namespace
