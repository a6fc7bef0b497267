#include "core/log/log_service.h"

#include "core/log/debug_print.h"
#include "support/fake_clock.h"
#include "support/run_loop.h"

#include <QTemporaryDir>
#include <gtest/gtest.h>

namespace {

class LogServiceTest : public testing::Test {
protected:
    QTemporaryDir folder;
    const std::shared_ptr<FakeClock> clock = std::make_shared<FakeClock>(DateTime(QDate(2026, 3, 1), QTime(9, 5, 7)));
    LogService service{clock, std::make_shared<OutgoingFiles>(folder.path(), clock)};

    QByteArray exported() {
        QFile file(resultOf(service.exportLogs()));
        EXPECT_EQ(QFileInfo(file).fileName(), QString("velquarin_logs_%1.txt").arg(clock->instant().milliseconds()));
        EXPECT_TRUE(file.open(QIODevice::ReadOnly));
        return QByteArray::fromBase64(file.readAll());
    }
};

TEST_F(LogServiceTest, HearsWhatTheProgramAndQtSayUntilItGoes) {
    service.init();
    service.init();
    debugPrint("[SYNC] \"Zürich\"\nuploaded ");
    qWarning("a warning");
    EXPECT_EQ(service.lines(),
              QStringList({"[2026-03-01 09:05:07] [SYNC] \"Zürich\"\nuploaded ", "[2026-03-01 09:05:07] a warning"}));
}

TEST_F(LogServiceTest, KeepsTheLatestThousandLines) {
    for (int i = 1; i <= 1001; ++i) service.log(QString::number(i));
    EXPECT_EQ(service.lines().size(), 1000);
    EXPECT_TRUE(service.lines().first().endsWith("] 2"));
    EXPECT_TRUE(service.lines().last().endsWith("] 1001"));
}

TEST_F(LogServiceTest, ExportsItsLinesAsBase64) {
    EXPECT_EQ(exported(), "");
    service.log("Zürich");
    EXPECT_EQ(exported(), "[2026-03-01 09:05:07] Zürich\n");
}

TEST_F(LogServiceTest, TakesLinesFromManyThreads) {
    QThreadPool pool;
    for (int thread = 0; thread < 4; ++thread)
        pool.start([this] {
            for (int i = 0; i < 100; ++i) service.log("x");
        });
    pool.waitForDone();
    EXPECT_EQ(service.lines().size(), 400);
}

} // namespace
