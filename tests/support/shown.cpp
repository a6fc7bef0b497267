#include "support/shown.h"

#include <QHelpEvent>
#include <QToolTip>
#include <QVariant>
#include <QtTest>
#include <gtest/gtest.h>

void showActive(QWidget &window) {
    window.show();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
}

QString toolTipOf(QWidget &control) {
    QHelpEvent rest(QEvent::ToolTip, {5, 5}, control.mapToGlobal(QPoint(5, 5)));
    QCoreApplication::sendEvent(&control, &rest);
    return QToolTip::text();
}

bool isNamed(const QWidget &control, const QString &name) {
    return control.property("text") == name || control.toolTip() == name || control.accessibleName() == name;
}
