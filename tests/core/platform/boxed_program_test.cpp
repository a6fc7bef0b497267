#include "core/platform/boxed_program.h"

#include "support/boxes.h"
#include "support/run_loop.h"

#include <QTemporaryDir>
#include <QThread>

namespace {

QString outputOf(const QString &script, QByteArray file = {}) {
    return QString::fromUtf8(resultOf(runInBox({.command = {"sh", "-c", script}, .file = std::move(file)}))).trimmed();
}

QString complaintOf(BoxedProgram program, std::stop_token stop = {}) {
    try {
        resultOf(runInBox(std::move(program), std::move(stop)));
    } catch (const PlatformError &failure) {
        return QString::fromUtf8(failure.what());
    }
    return {};
}

bool isRunning(const QString &argument) {
    for (const QString &process : QDir("/proc").entryList({"[1-9]*"}, QDir::Dirs)) {
        QFile command("/proc/" + process + "/cmdline");
        if (command.open(QIODevice::ReadOnly) && command.readAll().split('\0').contains(argument.toLatin1()))
            return true;
    }
    return false;
}

class BoxedProgramTest : public testing::Test {
protected:
    void SetUp() override {
        if (!canMakeBoxes()) GTEST_SKIP() << "this machine makes no boxes";
    }
};

TEST_F(BoxedProgramTest, ItSeesTheFileAndNothingOfTheUser) {
    QTemporaryDir home;
    EXPECT_EQ(outputOf("cat /file", "%PDF"), "%PDF");
    EXPECT_EQ(outputOf("ls /"), "bin\netc\nfile\nlib\nlib64\nusr\nvar");
    EXPECT_EQ(outputOf("test -e " + home.path() + " || echo hidden"), "hidden");
    EXPECT_EQ(outputOf("env | cut -d= -f1"), "PWD");
    EXPECT_EQ(outputOf("(echo >/file || echo >/new || echo >/etc/new || echo >/usr/new) 2>/dev/null || echo fixed"),
              "fixed");
    // A connection to this machine's own services would be refused, or made; there is no way to it at all.
    EXPECT_TRUE(outputOf("bash -c 'echo >/dev/tcp/9.9.9.9/53' 2>&1; true").contains("unreachable"));
}

TEST_F(BoxedProgramTest, ItHasLimits) {
    EXPECT_LE(outputOf("ulimit -v").toInt(), 1'000'000);
    EXPECT_EQ(complaintOf({.command = {"sleep", "1000"}, .longest = std::chrono::milliseconds(50)}),
              "sleep: it took too long");
    EXPECT_EQ(complaintOf({.command = {"yes"}}), "yes: it wrote too much");
    EXPECT_EQ(complaintOf({.command = {"sh", "-c", "echo no >&2; exit 3"}}), "sh: no");
    EXPECT_TRUE(complaintOf({.command = {"sh", "-c", "yes >&2"}, .longest = std::chrono::seconds(1)}).endsWith("long"));

    std::stop_source stop;
    const auto slept = runInBox({.command = {"sleep", "1000"}}, stop.get_token());
    stop.request_stop();
    EXPECT_THROW(resultOf(slept), PlatformError);
    EXPECT_EQ(complaintOf({.command = {"sleep", "1000"}}, stop.get_token()), "sleep: it was stopped");
}

// The box may still be in the making.
TEST_F(BoxedProgramTest, NothingOfItStaysWheneverItIsStopped) {
    const QString mark = "12345.678";
    for (int time = 0; time < 60; ++time) {
        std::stop_source stop;
        const auto slept = runInBox({.command = {"sleep", mark}}, stop.get_token());
        QThread::usleep(time * 200);
        stop.request_stop();
        EXPECT_THROW(resultOf(slept), PlatformError);
    }
    EXPECT_TRUE(runUntil([&mark] { return !isRunning(mark); }, std::chrono::seconds(5)));
}

TEST(BoxedProgram, ItNeverRunsWithoutABox) {
    const QTemporaryDir folder;
    const PathOnly path(folder.path());
    EXPECT_THROW(resultOf(runInBox({.command = {"true"}})), NoBox);
    refuseBoxes(folder.path());
    EXPECT_THROW(resultOf(runInBox({.command = {"true"}})), NoBox);
}

TEST_F(BoxedProgramTest, AMissingProgramIsNoBox) {
    EXPECT_THROW(resultOf(runInBox({.command = {"there-is-no-such-program"}})), NoBox);
}

} // namespace
