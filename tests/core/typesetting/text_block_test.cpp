#include "core/typesetting/text_block.h"

#include "core/typesetting/typeset_document.h"
#include "support/paper.h"

#include <QPainter>
#include <gtest/gtest.h>

namespace {

// The first and the last column that isn't white, for each line of text.
QList<std::pair<int, int>> edgesOf(const Block &text, int width) {
    const TypesetDocument document = setOnPages("", {.size = QSizeF(width, 200), .margin = 0}, text);
    QImage image(width, 200, QImage::Format_RGB32);
    image.fill(Qt::white);
    QPainter painter(&image);
    document.paint(painter, 0);
    QList<std::pair<int, int>> edges;
    double top = 0;
    for (const Strip &strip : text) {
        int first = width, last = 0;
        for (int y = int(top); y < int(top + strip.height); ++y)
            for (int x = 0; x < width; ++x)
                if (qGray(image.pixel(x, y)) < 200) first = std::min(first, x), last = std::max(last, x);
        edges.append({first, last});
        top += strip.height;
    }
    return edges;
}

} // namespace

TEST(TextBlock, HasHelveticasWidths) {
    EXPECT_NEAR(widthOf({"Hello", {.size = 100}}), 227.8, 0.5);
    EXPECT_NEAR(widthOf({"Hello", {.size = 100, .isBold = true}}), 244.5, 0.5);
    EXPECT_NEAR(widthOf({"Hello", {.size = 5}}) * 20, 227.8, 0.5) << "small letters are not rounded";
}

TEST(TextBlock, ShowsNamesInEveryScript) {
    const QStringList names{"Größe Łódź", "Κυριάκος", "Ёлка Юрий", "בית העם", "محمد علاء"};
    Block text;
    for (const QString &name : names) text += setText({{name, {}}}, 300);
    const QByteArray pdf = pdfOf(setOnPages("", {}, text));
    showPages("scripts", pdf);
    const QString found = textOf(pdf);
    for (const QString &name : names) EXPECT_TRUE(found.contains(name)) << name << " in " << found;
}

TEST(TextBlock, APdfHasItsEmojiInColour) {
    const QByteArray pdf =
        pdfOf(setOnPages("", {.size = {100, 100}, .margin = 0}, setText({{"🔴", {.size = 80}}}, 100)));
    showPages("emoji", pdf);
    const QColor middle = pageOf(pdf).pixelColor(50, 45);
    EXPECT_GT(middle.red(), 150);
    EXPECT_LT(middle.blue(), 100);
}

TEST(TextBlock, LinesStandWhereTheyShould) {
    const QString words = QString("words and words ").repeated(12);
    const auto justified = edgesOf(setText({{words, {}}}, 300, {.align = LineAlign::Justify}), 300);
    ASSERT_GT(justified.size(), 3);
    for (qsizetype i = 0; i + 1 < justified.size(); ++i) {
        EXPECT_LE(justified[i].first, 2);
        EXPECT_GE(justified[i].second, 296);
    }
    EXPECT_LT(justified.last().second, 290);
    const auto [left, right] = edgesOf(setText({{"Total", {}}}, 300, {.align = LineAlign::Right}), 300).first();
    EXPECT_GT(left, 260);
    EXPECT_GE(right, 296);
}

TEST(TextBlock, NoLineOfATextIsLeftAlone) {
    const Block text = setText({{"one\ntwo\nthree\nfour\nfive", {}}}, 300);
    QList<bool> stays;
    for (const Strip &line : text) stays << line.staysWithNext;
    EXPECT_EQ(stays, (QList<bool>{true, false, false, true, false}));
}
