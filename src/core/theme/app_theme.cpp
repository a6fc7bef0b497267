#include "core/theme/app_theme.h"

#include "core/theme/fonts.h"

#include <QGuiApplication>
#include <QScreen>

namespace {

AppTheme &active() {
    static AppTheme theme = AppTheme::dark();
    return theme;
}

QColor byBrightness(QRgb light, QRgb dark) { return AppTheme::current().isDark() ? dark : light; }

// In the order of TextRole: size, weight, letter spacing, line height.
constexpr std::array<TextStyle, 15> typeScale{{
    {57, 800, -1.0, 1.12},
    {45, 700, -0.7, 1.16},
    {36, 700, -0.5, 1.22}, // display
    {32, 700, -0.4, 1.25},
    {28, 600, -0.3, 1.29},
    {24, 600, -0.2, 1.33}, // headline
    {18, 600, 0, 1.27},
    {16, 600, 0, 1.5},
    {15, 500, 0, 1.43}, // title
    {16, 400, 0, 1.5},
    {15, 400, 0, 1.45},
    {12, 400, 0, 1.4}, // body
    {15, 600, 0, 1.43},
    {12, 500, 0, 1.33},
    {12, 600, 0.6, 1.45}, // label
}};

bool isMuted(TextRole role) {
    return role == TextRole::bodySmall || role == TextRole::labelMedium || role == TextRole::labelSmall;
}

double platformTextScale() {
    const QScreen *screen = QGuiApplication::primaryScreen();
    return screen ? screen->logicalDotsPerInch() / 96 : 1;
}

} // namespace

AppTheme AppTheme::light() {
    return {
        .brightness = Brightness::light,
        .primary = 0xFF34D399,
        .onPrimary = 0xFF0A0B0E,
        .secondary = 0xFF10B981,
        .onSecondary = 0xFF0A0B0E,
        .error = 0xFFEF4444,
        .onError = Qt::white,
        .surface = Qt::white,
        .onSurface = 0xFF0F172A,
        .background = Qt::white,
        .onBackground = Qt::black,
        .scaffoldBackground = 0xFFF6F8FA,
        .appBarBackground = 0xFFF6F8FA,
        .text = 0xFF0F172A,
        .hint = 0xFF64748B,
        .card = Qt::white,
        .divider = 0xFFE2E8F0,
        .disabled = 0xFFCBD5E1,
        .inputFill = 0xFFF1F4F8,
        .selectedTab = 0xFF047857,
        .unselectedTab = 0xFF64748B,
        .textButton = 0xFF047857,
        .outlinedButton = 0xFF0F172A,
        .snackBar = 0xFF1E232D,
        .dropdownMenu = Qt::white,
        .dropdownMenuText = 0xFF0F172A,
    };
}

AppTheme AppTheme::dark() {
    return {
        .brightness = Brightness::dark,
        .primary = 0xFF34D399,
        .onPrimary = 0xFF0A0B0E,
        .secondary = 0xFF10B981,
        .onSecondary = 0xFF0A0B0E,
        .error = 0xFFEF4444,
        .onError = Qt::white,
        .surface = 0xFF111318,
        .onSurface = 0xFFF1F5F9,
        .background = 0xFF121212,
        .onBackground = Qt::white,
        .scaffoldBackground = 0xFF0A0B0E,
        .appBarBackground = 0xFF0A0B0E,
        .text = 0xFFF8FAFC,
        .hint = 0xFF94A3B8,
        .card = 0xFF171A21,
        .divider = 0xFF282C37,
        .disabled = 0xFF475569,
        .inputFill = 0xFF161820,
        .selectedTab = 0xFF34D399,
        .unselectedTab = 0xFF94A3B8,
        .textButton = 0xFF34D399,
        .outlinedButton = 0xFFF1F5F9,
        .snackBar = 0xFF1E232D,
        .dropdownMenu = 0xFF1E232D,
        .dropdownMenuText = Qt::white,
    };
}

const AppTheme &AppTheme::current() { return active(); }

void AppTheme::setCurrent(AppTheme theme) { active() = theme; }

QColor AppTheme::getSubtleColor() { return byBrightness(0xFF757575, 0xFFBDBDBD); }
QColor AppTheme::getMutedColor() { return byBrightness(0xFF9E9E9E, 0xFF757575); }
QColor AppTheme::getDividerColor() { return byBrightness(0xFFE0E0E0, 0xFF424242); }

TextStyle AppTheme::textStyle(TextRole role) const {
    TextStyle style = typeScale[size_t(role)];
    style.color = isMuted(role) ? withOpacity(text, 0.72) : text;
    return style;
}

QFont TextStyle::font() const {
    loadFonts();
    const double scale = AppTheme::current().textScale;
    QFont font(fontFamily);
    font.setPointSizeF(size * scale * 72 / 96); // points, so that the platform's own text scaling counts
    font.setWeight(QFont::Weight(weight));
    font.setItalic(italic);
    if (letterSpacing != 0) font.setLetterSpacing(QFont::AbsoluteSpacing, letterSpacing * textScale());
    return font;
}

TextStyle textStyle(TextRole role) { return AppTheme::current().textStyle(role); }

double textScale() { return AppTheme::current().textScale * platformTextScale(); }

int scaled(double length) { return int(std::lround(length * textScale())); }

ThemeColor::operator QColor() const {
    if (const auto *role = std::get_if<QColor AppTheme::*>(&source)) return AppTheme::current().*(*role);
    if (const auto *choose = std::get_if<QColor (*)()>(&source)) return (*choose)();
    return std::get<QColor>(source);
}

QColor withOpacity(QColor color, double opacity) {
    color.setAlphaF(float(opacity));
    return color;
}
