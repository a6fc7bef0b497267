#include "core/async/on_worker.h"

#include "core/async/end_workers.h"
#include "support/run_loop.h"

#include <QSemaphore>
#include <QThreadPool>
#include <gtest/gtest.h>

TEST(OnWorker, RunsElsewhereAndAnswersOnTheEventLoop) {
    auto *const here = QThread::currentThread();
    EXPECT_NE(resultOf(onWorker([] { return QThread::currentThread(); })), here);
    EXPECT_EQ(*resultOf(onWorker([] { return std::make_unique<int>(7); })), 7);
    EXPECT_THROW(resultOf(onWorker([] { throw std::runtime_error("disk full"); })), std::runtime_error);
}

TEST(OnWorker, WhatTheWorkHeldGoesOnTheEventLoop) {
    QThread *end = nullptr;
    auto held = std::shared_ptr<void>(nullptr, [&end](void *) { end = QThread::currentThread(); });
    resultOf(onWorker([held = std::move(held)] {}));
    runPending();
    EXPECT_EQ(end, QThread::currentThread());
}

TEST(OnWorker, TheEndWaitsForFilesButNotForAPictureWithoutEnd) {
    static QThreadPool painters;
    QSemaphore painted;
    std::atomic<bool> isWritten = false;
    runOnPool([&painted] { painted.acquire(); }, &painters);
    runOnPool([&isWritten] { QThread::msleep(500), isWritten = true; });
    EXPECT_FALSE(endWorkers());
    EXPECT_TRUE(isWritten);
    painted.release();
    waitForWorkers();
    EXPECT_TRUE(endWorkers());
}

TEST(OnWorker, AllPoolsCanBeWaitedFor) {
    static QThreadPool own;
    std::atomic<int> done = 0;
    for (QThreadPool *pool : {static_cast<QThreadPool *>(nullptr), &own})
        runOnPool([&done] { QThread::msleep(50), ++done; }, pool);
    waitForWorkers();
    EXPECT_EQ(done, 2);
}
