#include "features/work/providers/long_work.h"

#include "support/scope_fixture.h"

using namespace local_service;

namespace {

constexpr NotifierFamily<LongWork> workProvider;

class LongWorkTest : public ScopeFixture {
protected:
    LongWork &work() { return scope.notifier(workProvider("tour")); }
    WorkProgress progress() { return scope.read(workProvider("tour")); }
};

TEST_F(LongWorkTest, TellsHowFarItIsAndItsMessageOnce) {
    {
        const WorkRun run = work().begin("Reading", 4);
        run.tell(3);
        EXPECT_EQ(progress(), (WorkProgress{.text = "Reading", .done = 3, .total = 4, .isRunning = true}));
        EXPECT_EQ(progress().fraction(), 0.75);
        run.end("All read");
    }
    EXPECT_FALSE(progress().isRunning);
    EXPECT_EQ(work().takeMessage(), "All read");
    EXPECT_EQ(progress(), WorkProgress());
}

TEST_F(LongWorkTest, ARunThatIsReplacedSaysNothingMore) {
    const WorkRun first = work().begin("First");
    const WorkRun second = work().begin("Second");
    EXPECT_TRUE(first.isStopped() && first.stopToken().stop_requested());
    first.tell(7);
    first.fail("Too late");
    EXPECT_EQ(progress(), (WorkProgress{.text = "Second", .isRunning = true}));
    work().stop();
    EXPECT_TRUE(second.isStopped());
    EXPECT_EQ(progress(), WorkProgress());
}

TEST_F(LongWorkTest, EndsWithTheVariableThatHoldsItAndWithItsUser) {
    {
        const WorkRun run = work().begin("Left by an exception");
    }
    EXPECT_FALSE(progress().isRunning);

    signIn(ownerEmail);
    const WorkRun run = work().begin("Research");
    resultOf(scope.notifier(authStateProvider).expire("over"));
    EXPECT_TRUE(run.isStopped());
    EXPECT_FALSE(progress().isRunning);
}

} // namespace
