#include "features/shared/widgets/dialog_rows.h"

#include "core/widgets/button.h"
#include "support/run_loop.h"
#include "support/shown.h"

#include <QtTest>
#include <QtWidgets>
#include <gtest/gtest.h>

namespace {

void turnWheel(QWidget *list) {
    const QPointF middle = list->rect().center();
    QWheelEvent turn(middle, list->mapToGlobal(middle), {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QCoreApplication::sendEvent(list, &turn);
}

TEST(DialogRows, LeadToTheLastOfManyChoicesInEachWay) {
    struct Way {
        const char *name;
        std::function<void(QScrollArea *list)> go;
    };
    const QList<Way> ways{
        {"wheel", [](QScrollArea *list) { turnWheel(list->viewport()); }},
        {"bar", [](QScrollArea *list) { list->verticalScrollBar()->setValue(list->verticalScrollBar()->maximum()); }},
        {"Page Down", [](QScrollArea *list) { QTest::keyClick(list, Qt::Key_PageDown); }},
        {"Tab", [](QScrollArea *list) { QTest::keyClick(list->window()->focusWidget(), Qt::Key_Tab); }},
    };
    for (const Way &way : ways) {
        AppWindow window;
        window.resize(600, 600);
        const auto make = [](int place) { return new Button(QString("Venue %1").arg(place), {.minimumHeight = 80}); };
        (new QVBoxLayout(&window))->addWidget(dialogRows(&window, {.count = 300, .make = make}));
        showActive(window);
        const auto isLastSeen = [&window] {
            const auto *last = findShown<Button>(window, "Venue 299");
            return last && last->visibleRegion().boundingRect() == last->rect();
        };
        for (int steps = 0; steps < 1000 && !isLastSeen(); ++steps) {
            way.go(window.findChild<QScrollArea *>());
            runPending();
        }
        EXPECT_TRUE(isLastSeen()) << way.name;
    }
}

TEST(DialogRows, TheTabKeyLeadsThroughRowsThatAreHigherThanTheWindow) {
    AppWindow window;
    window.resize(600, 600);
    const auto make = [](int place) {
        auto *row = new QWidget; // with a long name in large letters
        auto *column = new QVBoxLayout(row);
        column->addSpacing(450);
        column->addWidget(new Button(QString("Venue %1").arg(place)));
        column->addSpacing(450);
        return row;
    };
    (new QVBoxLayout(&window))->addWidget(dialogRows(&window, {.count = 30, .make = make}));
    showActive(window);
    const auto goThrough = [&window](Qt::Key key) {
        for (int steps = 0; steps < 29; ++steps) {
            QTest::keyClick(window.focusWidget(), key);
            runPending();
        }
        return isNamed(*window.focusWidget(), key == Qt::Key_Tab ? "Venue 29" : "Venue 0");
    };
    findShown<Button>(window, "Venue 0")->setFocus();
    EXPECT_TRUE(goThrough(Qt::Key_Tab));
    EXPECT_TRUE(goThrough(Qt::Key_Backtab));
}

} // namespace
