#include "features/work/widgets/work_strip.h"

#include "support/dialog_fixture.h"

namespace {

constexpr NotifierFamily<LongWork> workProvider;

class WorkStripTest : public DialogFixture {
protected:
    void openPage() { (new QVBoxLayout(&window))->addWidget(new WorkStrip(scope, workProvider("tour"))); }
    LongWork &work() { return scope.notifier(workProvider("tour")); }
};

TEST_F(WorkStripTest, TellsOfWorkThatEndedWhileItsPageWasClosed) {
    work().begin("Reading").end("All read");
    openPage();
    runPending();
    EXPECT_TRUE(says("All read"));
    EXPECT_EQ(work().takeMessage(), "");
}

TEST_F(WorkStripTest, ShowsTheWorkAndStopsIt) {
    openPage();
    const WorkRun run = work().begin("Reading", 4);
    run.tell(3);
    runPending();
    EXPECT_TRUE(says("Reading"));
    EXPECT_EQ(findShown<QProgressBar>(window)->value(), 3);
    press("Cancel");
    EXPECT_TRUE(run.isStopped());
    EXPECT_FALSE(says("Reading"));
}

TEST_F(WorkStripTest, AKeyTooManyDoesNotStopWhatHasJustBegun) {
    openPage();
    auto *strip = window.findChild<WorkStrip *>();
    auto *above = new QPushButton("Export");
    static_cast<QBoxLayout *>(window.layout())->insertWidget(0, above);
    bool isPressed = false;
    QObject::connect(above, &QPushButton::clicked, above, [&] { isPressed = true; });
    const WorkRun run = work().begin("Planning");
    runPending();
    strip->takeFocus(); // as the page does whose button has begun it
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(QApplication::focusWidget(), key);
    EXPECT_FALSE(run.isStopped());
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
    EXPECT_TRUE(button("Cancel")->hasFocus());

    strip->takeFocus();
    QTest::keyClick(QApplication::focusWidget(), Qt::Key_Space);
    run.end();
    runPending();
    for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(QApplication::focusWidget(), key);
    EXPECT_FALSE(isPressed) << "nor does one after its end press what lies above";
}

TEST_F(WorkStripTest, TheKeyAfterItsEndPressesNothing) {
    openPage();
    auto *below = new QPushButton("Use This Plan");
    window.layout()->addWidget(below);
    bool isUsed = false;
    QObject::connect(below, &QPushButton::clicked, below, [&] { isUsed = true; });
    for (const bool isCancelled : {true, false}) {
        const WorkRun run = work().begin("Planning");
        runPending();
        button("Cancel")->setFocus();
        isCancelled ? press("Cancel") : run.end();
        runPending();
        ASSERT_FALSE(button("Cancel"));
        for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return}) QTest::keyClick(QApplication::focusWidget(), key);
        EXPECT_FALSE(isUsed);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        EXPECT_TRUE(below->hasFocus());
    }
}

} // namespace
