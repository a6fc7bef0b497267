#include "core/values/picture.h"

#include <QBuffer>
#include <gtest/gtest.h>

#include <ctime>

namespace {

QByteArray file(const QSize &size, const char *format) {
    QImage image(size, QImage::Format_RGB32);
    image.fill(Qt::red);
    QByteArray content;
    QBuffer buffer(&content);
    image.save(&buffer, format);
    return content;
}

QByteArray drawing(const QByteArray &content, const QByteArray &before = {}) {
    return before +
           "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' "
           "viewBox='0 0 40 20'>" +
           content + "</svg>";
}

TEST(Picture, IsToldByItsContentsAndFitted) {
    for (const char *format : {"png", "jpeg", "webp", "gif", "bmp"})
        if (const QByteArray content = file({400, 200}, format); !content.isEmpty())
            EXPECT_EQ(readPicture(content, 100).size(), QSize(100, 50)) << format;
    EXPECT_EQ(readPicture(file({40, 20}, "png"), 100).size(), QSize(40, 20));
    EXPECT_EQ(readPicture(drawing("<rect width='40' height='20' fill='#f00'/>"), 100).pixelColor(50, 25), Qt::red);
    EXPECT_FALSE(isPicture("%PDF-1.4"));
    EXPECT_FALSE(isPicture({}));
}

TEST(Picture, IsNoneWhereItCouldHoldUpTheProgram) {
    QByteArray tenfold = "<rect id='a0' width='1' height='1'/>";
    for (int i = 1; i < 9; ++i)
        tenfold += "<g id='a" + QByteArray::number(i) + "'>" +
                   ("<use xlink:href='#a" + QByteArray::number(i - 1) + "'/>").repeated(10) + "</g>";
    const QByteArray cases[] = {
        drawing(tenfold),
        drawing("<image xlink:href='/etc/hostname' width='40' height='20'/>"),
        drawing("<pattern id='p' width='.001' height='.001'><rect/></pattern><rect fill='url(#p)'/>"),
        drawing("<text>&name;</text>", "<!DOCTYPE svg [<!ENTITY name 'Summer'>]>"),
        drawing("<rect width='9' height='9'/>", "<?xml-stylesheet type=\"text/css\" href=\"/dev/null\"?>"),
        drawing("<path d='M0 0 L1e9 1e9' stroke='#f00' stroke-dasharray='1e-9'/>"),
        drawing("<path d='M0 0 L1e9 1e9' style='stroke:#f00; stroke-dasharray : .1 .1'/>"),
        drawing("<style>path { stroke-\\64 asharray: .1 }</style><path d='M0 0 L1e9 1e9' stroke='#f00'/>"),
        drawing(QByteArray("<g>").repeated(20'000) + QByteArray("</g>").repeated(20'000)),
        drawing(QByteArray(largestDrawing, ' ')),
        file({20'000, 5'000}, "png"),
    };
    for (const QByteArray &content : cases) EXPECT_FALSE(isPicture(content)) << content.left(200).constData();
}

TEST(Picture, ManyLinesAreDrawnInAMoment) {
    QByteArray crossing = "M0 0";
    for (int i = 0; i < 15'000; ++i) crossing += i % 2 ? " L0 " + QByteArray::number(i % 20) : " L40 19";
    const std::clock_t begin = std::clock();
    EXPECT_TRUE(isPicture(
        drawing("<path d='" + crossing + "' stroke='#f00' stroke-width='9' style='stroke-dasharray: none'/>")));
    EXPECT_LT(std::clock() - begin, 10 * CLOCKS_PER_SEC);
}

} // namespace
