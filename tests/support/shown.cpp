#include "support/shown.h"

#include "core/widgets/scroll_view.h"

#include <QHelpEvent>
#include <QScrollBar>
#include <QToolTip>
#include <QVariant>
#include <QtTest>
#include <gtest/gtest.h>

void showActive(QWidget &window) {
    window.show();
    window.activateWindow();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&window));
}

bool isInReach(QWidget &control) {
    for (QScrollArea *area = scrollAreaAround(&control); area; area = scrollAreaAround(area)) {
        area->ensureWidgetVisible(&control, 0, 0);
        area->horizontalScrollBar()->setValue(0);
    }
    return control.visibleRegion().boundingRect() == control.rect();
}

QString toolTipOf(QWidget &control) {
    QHelpEvent rest(QEvent::ToolTip, {5, 5}, control.mapToGlobal(QPoint(5, 5)));
    QCoreApplication::sendEvent(&control, &rest);
    return QToolTip::text();
}

bool isNamed(const QWidget &control, const QString &name) {
    return control.property("text") == name || control.toolTip() == name || control.accessibleName() == name;
}
