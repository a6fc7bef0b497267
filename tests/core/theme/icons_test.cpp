#include "core/theme/icons.h"

#include <gtest/gtest.h>

namespace {

QRect inkOf(const QImage &image) {
    QRect ink;
    for (int y = 0; y < image.height(); ++y)
        for (int x = 0; x < image.width(); ++x)
            if (image.pixelColor(x, y).alphaF() > 0.5) ink |= QRect(x, y, 1, 1);
    return ink;
}

TEST(Icons, fillTheirBoxAtEveryPixelRatio) {
    for (const double ratio : {1.0, 1.5, 2.0}) {
        const QImage image = icon(AppIcon::fullScreen).pixmap(QSize(24, 24), ratio).toImage();
        const QRect ink = inkOf(image);
        EXPECT_EQ(image.size(), QSize(24, 24) * ratio);
        EXPECT_NEAR(ink.center().x(), image.width() / 2.0, 1) << ratio;
        EXPECT_NEAR(ink.center().y(), image.height() / 2.0, 1) << ratio;
        EXPECT_NEAR(ink.width(), 14 * ratio, 1) << ratio;
    }
}

TEST(Icons, followTheThemeAfterTheyWereSet) {
    const auto colorOf = [](const QIcon &icon) {
        const QImage image = icon.pixmap(48).toImage();
        return image.pixelColor(inkOf(image).topLeft()).rgb();
    };
    AppTheme::setCurrent(AppTheme::dark());
    const QIcon hint = icon(AppIcon::fullScreen, &AppTheme::hint);
    EXPECT_EQ(colorOf(hint), 0xFF94A3B8);
    AppTheme::setCurrent(AppTheme::light());
    EXPECT_EQ(colorOf(hint), 0xFF64748B);
}

} // namespace
