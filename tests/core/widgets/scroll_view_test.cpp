#include "core/widgets/scroll_view.h"

#include "support/run_loop.h"

#include <QScrollBar>
#include <gtest/gtest.h>

namespace {

TEST(ScrollView, opensWhereTheLastOneOfItsNameWasLeft) {
    QWidget page;
    page.resize(200, 200);
    page.show();
    const auto open = [&page](const QString &name) {
        auto *content = new QWidget;
        content->setMinimumHeight(1000);
        auto view = std::make_unique<ScrollView>(content, &page);
        view->openWhereLeft(name);
        view->resize(page.size());
        view->show();
        runPending();
        view->grab();
        return view;
    };
    auto view = open("tours");
    EXPECT_EQ(view->verticalScrollBar()->value(), 0);
    view->verticalScrollBar()->setValue(321);
    view.reset();
    EXPECT_EQ(open("tours")->verticalScrollBar()->value(), 321);
    EXPECT_EQ(open("venues")->verticalScrollBar()->value(), 0);
}

// Else a page with a map or a table in it could not be scrolled to its end.
TEST(ScrollView, scrollsOnOverWhatComesBelowThePointer) {
    auto *content = new QWidget;
    auto *part = new QWidget(content);
    EXPECT_FALSE(isScrolledPast(content)) << "it lies on no page";
    ScrollView view(content);
    EXPECT_TRUE(isScrolledPast(part));
    part->setAttribute(Qt::WA_UnderMouse); // the pointer has moved over it
    EXPECT_FALSE(isScrolledPast(part));
}

} // namespace
