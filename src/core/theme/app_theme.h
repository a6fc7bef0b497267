#pragma once
// The light and the dark look: colours, type scale and text scaling. Whatever paints asks the current theme while it
// paints, so that a change of theme needs no more than a repaint.
#include <QColor>
#include <QFont>

#include <variant>

enum class Brightness { light, dark };

enum class TextRole {
    displayLarge,
    displayMedium,
    displaySmall,
    headlineLarge,
    headlineMedium,
    headlineSmall,
    titleLarge,
    titleMedium,
    titleSmall,
    bodyLarge,
    bodyMedium,
    bodySmall,
    labelLarge,
    labelMedium,
    labelSmall,
};

struct TextStyle {
    double size = 14; // in logical pixels, before the user's text scaling
    int weight = 400;
    double letterSpacing = 0;
    double lineHeight = 0; // as a factor of the size; 0 leaves it to the font
    QColor color;
    bool italic = false;
    QFont font() const; // scaled as the user wants his texts
    bool operator==(const TextStyle &) const = default;
};

struct AppTheme {
    Brightness brightness;
    QColor primary, onPrimary, secondary, onSecondary, error, onError;
    QColor surface, onSurface, background, onBackground;
    QColor scaffoldBackground, appBarBackground;
    QColor text, hint, card, divider, disabled, inputFill;
    QColor selectedTab, unselectedTab, textButton, outlinedButton;
    QColor snackBar, dropdownMenu, dropdownMenuText;
    double textScale = 1; // on top of what the platform already scales

    static AppTheme light();
    static AppTheme dark();
    static const AppTheme &current();
    static void setCurrent(AppTheme theme); // the colours only; applyTheme() changes the screens too
    static QColor getSubtleColor();
    static QColor getMutedColor();
    static QColor getDividerColor();

    bool isDark() const { return brightness == Brightness::dark; }
    TextStyle textStyle(TextRole role) const;
    bool operator==(const AppTheme &) const = default;
};

// Inter stands in for the family that the design was drawn with.
inline constexpr auto fontFamily = "Inter";

TextStyle textStyle(TextRole role); // of the current theme
double textScale();                 // how much larger than designed the user reads his texts
int scaled(double length);          // of icons and marks that stand beside text

// A colour that follows the theme: &AppTheme::hint, AppColors::subtleText, or one that never changes.
class ThemeColor {
public:
    ThemeColor(QColor AppTheme::*role) : source(role) {}
    ThemeColor(QColor (*choose)()) : source(choose) {}
    ThemeColor(QColor fixed) : source(fixed) {}
    operator QColor() const;
    bool operator==(const ThemeColor &) const = default;

private:
    std::variant<QColor AppTheme::*, QColor (*)(), QColor> source;
};

QColor withOpacity(QColor color, double opacity);
