#include "core/theme/kept_pictures.h"
#include "core/theme/paint.h"
#include "core/theme/shadow.h"

#include <gtest/gtest.h>

namespace {

QImage painted(double ratio, double opacity, const std::function<void(QPainter &)> &paint) {
    QImage image(400, 400, QImage::Format_RGB32);
    image.fill(0xFF3060A0);
    image.setDevicePixelRatio(ratio);
    QPainter painter(&image);
    painter.setOpacity(opacity);
    paint(painter);
    return image;
}

int largestStep(const QImage &image) {
    int largest = 0;
    for (int y = 1; y < image.height(); ++y)
        for (int x = 1; x < image.width(); ++x)
            for (const QPoint next : {QPoint(x - 1, y), QPoint(x, y - 1)})
                largest = std::max(largest, std::abs(qBlue(image.pixel(x, y)) - qBlue(image.pixel(next))));
    return largest;
}

int largestDifference(const QImage &a, const QImage &b) {
    int largest = 0;
    for (int y = 0; y < a.height(); ++y)
        for (int x = 0; x < a.width(); ++x) {
            const QRgb first = a.pixel(x, y), second = b.pixel(x, y);
            for (const int difference :
                 {qRed(first) - qRed(second), qGreen(first) - qGreen(second), qBlue(first) - qBlue(second)})
                largest = std::max(largest, std::abs(difference));
        }
    return largest;
}

struct Case {
    const char *name;
    QRectF place;
    Box box;
};

TEST(KeptPictures, lookLikeWhatIsPaintedAnew) {
    const QColor green(0xFF34D399), glass(0, 0, 0, 40);
    for (const double ratio : {1.0, 1.25, 1.5, 2.0}) {
        const Case cases[] = {
            {"card", {8, 8, 180, 160}, {.fill = Qt::white, .border = green, .radius = 12}},
            {"card of glass", {8, 8, 180, 160}, {.fill = glass, .border = QColor(0, 0, 0, 90), .radius = 12}},
            {"pill", {8, 8, 100, 20}, {.fill = glass, .border = green, .radius = 10}},
            {"pill with a middle row", {8, 8, 100, 21 / ratio}, {.fill = green, .radius = 999}},
            {"circle", {8, 8, 40, 40}, {.fill = Qt::white, .border = green, .radius = 20, .borderWidth = 2.5}},
            {"square corners", {8, 8, 100, 60}, {.fill = glass, .border = green, .borderWidth = 2}},
            {"open box", {8, 8, 100, 60}, {.fill = glass, .border = green, .radius = 8, .open = Qt::LeftEdge}},
            {"frame", {8, 8, 180, 160}, {.border = green, .radius = 8}},
        };
        for (const auto &[name, place, box] : cases) {
            bool isCopied = false;
            const QImage copied = painted(ratio, 1, [&](QPainter &painter) {
                isCopied = pixelsOf(painter, place).has_value();
                paintBox(painter, place, box);
            });
            const double almost = 0.999; // what shines through is never copied
            const QImage anew = painted(ratio, almost, [&](QPainter &painter) { paintBox(painter, place, box); });
            EXPECT_TRUE(isCopied) << name << " at " << ratio;
            EXPECT_LE(largestDifference(copied, anew), 4) << name << " at " << ratio;
        }
    }
}

// On a screen at 125% a line of the ground stood between two pieces of the shadow.
TEST(KeptPictures, joinWithoutGaps) {
    const BoxShadow soft{QColor(0, 0, 0, 120), {0, 4}, 20};
    for (const double ratio : {1.0, 1.25, 1.5, 2.0})
        for (int place = 20; place < 60; place += 4) {
            const QImage shadow = painted(ratio, 1, [&](QPainter &painter) {
                painter.translate(place, place);
                paintShadow(painter, {0, 0, 120, 100}, 16, soft);
            });
            EXPECT_LE(largestStep(shadow), 12) << "at " << place << " with " << ratio;
        }
}

} // namespace
