#include "features/promotion/widgets/release_choice.h"

#include "core/theme/apply_theme.h"
#include "features/tours/domain/press_release.h"
#include "support/dialog_fixture.h"

namespace {

TEST_F(DialogFixture, TheArrowKeysChooseTheLastOfManyReleases) {
    QList<Shared<SavedPressRelease>> releases;
    for (int i = 0; i < 70; ++i) releases << shared(SavedPressRelease{.title = QString("Release %1").arg(i)});
    AppTheme theme = AppTheme::light();
    theme.textScale = 2;
    applyTheme(theme);
    window.resize(800, 450); // the dialog scrolls, too
    const auto chosen = showPressReleaseSelectionModal(&window, releases);
    runPending();
    findShown<QRadioButton>(window, "Release 0")->setFocus();
    for (int i = 1; i < 70; ++i) {
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Down);
        runPending();
    }
    const QWidget *last = QApplication::focusWidget();
    EXPECT_EQ(last->visibleRegion().boundingRect(), last->rect());
    press("Select && Continue");
    EXPECT_EQ(resultOf(chosen), releases.last());
    applyTheme(AppTheme::light());
}

} // namespace
