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

} // namespace
