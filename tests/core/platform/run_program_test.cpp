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
    resultOf(runProgram({.name = "tee", .arguments = {path}, .input = QByteArray(200'000, 'x')}));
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

TEST(RunProgram, DoesNotWaitForOneThatStaysOpen) {
    resultOf(runProgram({.name = "sleep", .arguments = {"2"}, .settled = std::chrono::milliseconds(1)}));
}

} // namespace
