#include "core/widgets/pdf_view.h"

#include "support/boxes.h"
#include "support/sample_pdf.h"
#include "support/screenshot.h"

#include <QScrollBar>
#include <QtTest>

namespace {

class PdfViewTest : public testing::Test {
protected:
    void SetUp() override {
        if (!canMakeBoxes()) GTEST_SKIP() << "this machine makes no boxes";
    }
    static std::unique_ptr<PdfView> open(const QByteArray &file) {
        auto view = std::make_unique<PdfView>(resultOf(findPages(file)));
        view->resize(500, 600);
        view->show();
        return view;
    }
    static QColor colorIn(PdfView &view, QPoint place) { return view.grab().toImage().pixelColor(place); }
};

TEST_F(PdfViewTest, PagesAreDrawnAsTheyComeIntoSight) {
    const auto view = open(fileOf({.pages = 5000, .contents = {redPage}}));
    EXPECT_EQ(colorIn(*view, {250, 300}), QColor(Qt::white));
    ASSERT_TRUE(runUntil([&view] { return view->isDrawn(); }));
    EXPECT_EQ(colorIn(*view, {250, 300}), QColor(Qt::red));

    QTest::keyClick(view.get(), Qt::Key_End);
    EXPECT_EQ(view->verticalScrollBar()->value(), view->verticalScrollBar()->maximum());
    EXPECT_EQ(colorIn(*view, {250, 300}), QColor(Qt::white));
    ASSERT_TRUE(runUntil([&view] { return view->isDrawn(); }));
    EXPECT_EQ(colorIn(*view, {250, 300}), QColor(Qt::red));
}

TEST_F(PdfViewTest, ANewWidthKeepsThePlace) {
    const auto view = open(fileOf({.pages = 100}));
    QScrollBar *bar = view->verticalScrollBar();
    bar->setValue(bar->maximum() / 2);
    const double before = double(bar->value()) / bar->maximum();
    view->resize(900, 600);
    EXPECT_NEAR(double(bar->value()) / bar->maximum(), before, 0.01);
}

TEST_F(PdfViewTest, WhoScrollsOnDoesNotWaitForASlowPage) {
    const auto view = open(fileOf({.pages = 9, .contents = {slowPage, redPage}}));
    QTest::qWait(500);
    screenshot("pdf-slow-page", *view, {{500, 600}});
    EXPECT_FALSE(view->isDrawn());
    QTest::keyClick(view.get(), Qt::Key_End);
    ASSERT_TRUE(runUntil([&view] { return view->isDrawn(); }, std::chrono::seconds(10)));
    EXPECT_EQ(colorIn(*view, {250, 300}), QColor(Qt::red));
}

TEST_F(PdfViewTest, ItMayGoWhileAPageIsDrawn) {
    const PdfPages pages = resultOf(findPages(fileOf({.contents = {slowPage}})));
    for (int time = 0; time < 100; ++time) {
        PdfView view(pages);
        view.show();
        QTest::qWait(time % 10);
    }
}

} // namespace
