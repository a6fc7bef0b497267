#include "core/widgets/page_width.h"

#include "core/widgets/scroll_view.h"
#include "support/run_loop.h"

#include <gtest/gtest.h>

#include <QBoxLayout>
#include <QCoreApplication>
#include <QScrollBar>
#include <QWheelEvent>

namespace {

TEST(PageWidth, TheWheelBesideAPageScrollsIt) {
    auto *content = new QWidget;
    content->setFixedHeight(3000);
    auto *page = new QWidget;
    auto *column = new QVBoxLayout(page);
    column->setContentsMargins(0, 0, 0, 0);
    auto *scroller = new ScrollView(content);
    column->addWidget(scroller);
    QWidget window;
    window.setLayout(inPageWidth(page, 400));
    window.resize(1000, 500);
    window.show();
    runPending();
    ASSERT_EQ(page->geometry(), QRect(300, 0, 400, 500));

    int before = 0;
    for (const QPoint place : {QPoint(20, 250), QPoint(980, 250)}) {
        QWidget *below = window.childAt(place);
        QWheelEvent wheel(below->mapFrom(&window, place), window.mapToGlobal(place), {}, {0, -120}, {}, {},
                          Qt::NoScrollPhase, false);
        QCoreApplication::sendEvent(below, &wheel);
        const int now = scroller->verticalScrollBar()->value();
        EXPECT_GT(now, before) << place.x();
        before = now;
    }
}

} // namespace
