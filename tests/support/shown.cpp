#include "support/shown.h"

#include <QVariant>
#include <QtTest>
#include <gtest/gtest.h>

void showActive(QWidget &window) {
    window.show();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
}

bool isNamed(const QWidget &control, const QString &name) {
    return control.property("text") == name || control.toolTip() == name || control.accessibleName() == name;
}
