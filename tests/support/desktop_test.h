#pragma once
// For tests that need a user's desktop services: ctest runs them inside support/with_desktop.
#include <QtGlobal>
#include <gtest/gtest.h>

class DesktopTest : public testing::Test {
protected:
    void SetUp() override {
        if (!qEnvironmentVariableIsSet("VELQUARIN_TEST_DESKTOP"))
            GTEST_SKIP() << "run it through tests/support/with_desktop";
    }
};
