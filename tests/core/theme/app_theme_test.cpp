#include "core/theme/app_theme.h"

#include "core/theme/app_colors.h"

#include <gtest/gtest.h>

namespace {

TEST(AppTheme, colorsFollowTheBrightnessOfTheThemeInForce) {
    const ThemeColor hint = &AppTheme::hint;
    const ThemeColor subtle = AppColors::subtleText;
    const ThemeColor fixed = QColor(Qt::red);

    AppTheme::setCurrent(AppTheme::light());
    EXPECT_EQ(QColor(hint), QColor(0xFF64748B));
    EXPECT_EQ(QColor(subtle), QColor(0xFF64748B));
    EXPECT_EQ(AppTheme::getDividerColor(), QColor(0xFFE0E0E0));

    AppTheme::setCurrent(AppTheme::dark());
    EXPECT_EQ(QColor(hint), QColor(0xFF94A3B8));
    EXPECT_EQ(QColor(subtle), QColor(0xFF94A3B8));
    EXPECT_EQ(AppTheme::getDividerColor(), QColor(0xFF424242));
    EXPECT_EQ(QColor(fixed), QColor(Qt::red));
}

TEST(AppTheme, textGrowsWithTheUsersScaling) {
    AppTheme theme = AppTheme::light();
    AppTheme::setCurrent(theme);
    const QFont font = textStyle(TextRole::labelSmall).font();
    EXPECT_EQ(QFontInfo(font).family(), "Inter");
    EXPECT_EQ(QFontInfo(font).pixelSize(), 12);
    EXPECT_NEAR(font.letterSpacing(), 0.6, 0.02);
    EXPECT_EQ(textStyle(TextRole::labelSmall).color.name(QColor::HexArgb), "#b80f172a"); // 72 %

    theme.textScale = 2;
    AppTheme::setCurrent(theme);
    EXPECT_EQ(QFontInfo(textStyle(TextRole::labelSmall).font()).pixelSize(), 24);
    EXPECT_NEAR(textStyle(TextRole::labelSmall).font().letterSpacing(), 1.2, 0.02);
}

} // namespace
