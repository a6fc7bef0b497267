#include "core/platform/run_program.h"

#include "core/platform/platform_error.h"
#include "support/run_loop.h"

#include <QFile>
#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

TEST(RunProgram, HandsOverInputAndArgumentsAsTheyAre) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("a $(b).txt");
    const QByteArray input(200'000, 'x');
    EXPECT_EQ(resultOf(runProgram({.name = "tee", .arguments = {path}, .input = input})), input);
    EXPECT_EQ(QFile(path).size(), 200'000);
}

TEST(RunProgram, TellsWhatWentWrong) {
    const std::pair<Program, QString> cases[] = {
        {{.name = "no-such-program"}, "no-such-program isn't installed"},
        {{.name = "sh", .arguments = {"-c", "echo no paper >&2; exit 1"}}, "sh: no paper"},
        {{.name = "sh", .arguments = {"-c", "kill -9 $$"}}, "sh: it failed"},
    };
    for (const auto &[program, why] : cases) {
        try {
            resultOf(runProgram(program));
            ADD_FAILURE() << why.toStdString();
        } catch (const PlatformError &error) {
            EXPECT_EQ(error.what(), why);
        }
    }
}

TEST(RunProgram, DoesNotWaitForOneThatStaysOpenButTellsWhenItFailsAfterAll) {
    for (const char *code : {"0", "1"}) {
        const QTemporaryDir folder;
        const QString end = folder.filePath("end");
        const auto hasFailed = std::make_shared<bool>(false);
        resultOf(runProgram({.name = "sh",
                             .arguments = {"-c", "sleep 1; touch " + end + "; exit " + code},
                             .settled = std::chrono::milliseconds(1),
                             .failedLater = [hasFailed] { *hasFailed = true; }}));
        EXPECT_FALSE(*hasFailed);
        ASSERT_TRUE(runUntil([&] { return QFile::exists(end); }));
        EXPECT_EQ(runUntil([&] { return *hasFailed; }, std::chrono::milliseconds(*code == '1' ? 60'000 : 200)),
                  *code == '1');
    }
}

} // namespace
