#include "core/platform/pdf_pages.h"

#include "support/boxes.h"
#include "support/sample_pdf.h"

namespace {

using Problem = PdfPages::Problem;

class PdfPagesTest : public testing::Test {
protected:
    void SetUp() override {
        if (!canMakeBoxes()) GTEST_SKIP() << "this machine makes no boxes";
    }
    static QImage draw(const QByteArray &file, int page, QSize pixels) {
        return resultOf(drawPage({.file = file}, page, pixels, {}));
    }
};

TEST_F(PdfPagesTest, PagesHaveTheShapeInWhichTheyAreSeen) {
    const auto sizesOf = [](const SamplePdf &sample) { return resultOf(findPages(fileOf(sample))).sizes; };
    EXPECT_EQ(sizesOf({.pages = 2}), (QList<QSizeF>{{595, 842}, {595, 842}}));
    EXPECT_EQ(sizesOf({.pageIs = "/Rotate 90"}), QList<QSizeF>{QSizeF(842, 595)});
    EXPECT_EQ(sizesOf({.pageIs = "/CropBox[100 100 300 200]"}), QList<QSizeF>{QSizeF(200, 100)});
    EXPECT_EQ(sizesOf({.box = "0 0 1000000000 1000000000"}), QList<QSizeF>{QSizeF(1e9, 1e9)});
    EXPECT_EQ(sizesOf({.pages = 5000}).size(), 5000);
    for (const char *odd : {"0 0 0 0", "0 0 -5 9", "nan 0 inf 1", ""}) {
        const QList<QSizeF> sizes = sizesOf({.box = odd});
        ASSERT_EQ(sizes.size(), 1) << odd;
        EXPECT_TRUE(sizes[0].width() > 0 && sizes[0].height() > 0) << odd;
    }
}

TEST_F(PdfPagesTest, WhatCannotBeShownSaysWhy) {
    const QByteArray whole = fileOf({});
    const std::pair<QByteArray, Problem> files[]{{whole, Problem::None},
                                                 {"", Problem::Unreadable},
                                                 {"<html>Sign in</html>", Problem::Unreadable},
                                                 {whole.left(200), Problem::Unreadable},
                                                 {lockedPdf(), Problem::Locked}};
    for (const auto &[file, problem] : files) {
        const PdfPages pages = resultOf(findPages(file));
        EXPECT_EQ(pages.problem, problem) << file.left(30).toStdString();
        EXPECT_EQ(pages.sizes.isEmpty(), problem != Problem::None);
    }
}

TEST_F(PdfPagesTest, APageIsDrawnInTheSizeThatIsWanted) {
    const QImage drawn = draw(fileOf({.contents = {"1 0 0 rg 0 421 595 421 re f"}}), 0, {100, 141});
    ASSERT_EQ(drawn.size(), QSize(100, 141));
    EXPECT_EQ(drawn.pixelColor(50, 30), QColor(Qt::red));
    EXPECT_EQ(drawn.pixelColor(50, 110), QColor(Qt::white));
    EXPECT_EQ(draw(fileOf({.pageIs = "/Rotate 90"}), 0, {842, 595}).size(), QSize(842, 595));
    EXPECT_EQ(draw(fileOf({.box = "0 0 1000000000 1000000000"}), 0, {500, 500}).size(), QSize(500, 500));
    EXPECT_EQ(draw(fileOf({.box = "0 0 1 1000000"}), 0, {1, 9000}).size(), QSize(1, 9000));
    EXPECT_TRUE(draw(fileOf({}), 7, {100, 141}).isNull());
    EXPECT_TRUE(draw("", 0, {100, 141}).isNull());
}

} // namespace
