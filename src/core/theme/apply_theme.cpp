#include "core/theme/apply_theme.h"

#include "core/platform/desktop_settings.h"
#include "core/providers/theme_notifier.h"
#include "core/theme/app_style.h"
#include "core/widgets/cross_fade.h"

#include <QtWidgets>

namespace {

QPalette paletteOf(const AppTheme &theme) {
    QPalette palette;
    const auto set = [&](QPalette::ColorRole role, QColor color, QColor disabled) {
        palette.setColor(QPalette::All, role, color);
        palette.setColor(QPalette::Disabled, role, disabled);
    };
    const QColor faded = withOpacity(theme.onSurface, 0.38);
    for (const auto role :
         {QPalette::WindowText, QPalette::Text, QPalette::ButtonText, QPalette::HighlightedText, QPalette::BrightText})
        set(role, theme.text, faded);
    set(QPalette::PlaceholderText, theme.hint, faded);
    set(QPalette::Window, theme.scaffoldBackground, theme.scaffoldBackground);
    set(QPalette::Base, theme.inputFill, theme.inputFill);
    set(QPalette::AlternateBase, theme.card, theme.card);
    set(QPalette::Button, theme.card, theme.card);
    set(QPalette::Highlight, withOpacity(theme.primary, 0.35), withOpacity(theme.hint, 0.2));
    set(QPalette::Link, theme.selectedTab, faded);
    set(QPalette::LinkVisited, theme.selectedTab, faded);
    set(QPalette::ToolTipBase, theme.snackBar, theme.snackBar);
    set(QPalette::ToolTipText, Qt::white, Qt::white);
    for (const auto role : {QPalette::Light, QPalette::Midlight, QPalette::Mid, QPalette::Dark, QPalette::Shadow})
        set(role, theme.divider, theme.divider);
    return palette;
}

QPalette with(QPalette palette, QPalette::ColorRole role, QColor color) {
    palette.setColor(role, color);
    return palette;
}

AppTheme chosenTheme(Ref &ref) {
    AppTheme theme = ref.watch(themeIsDarkProvider) ? AppTheme::dark() : AppTheme::light();
    theme.textScale = ref.watch(desktopTextScaleProvider);
    return theme;
}

constexpr Derived<AppTheme> chosenThemeProvider{&chosenTheme};

} // namespace

void applyTheme(const AppTheme &theme) {
    AppTheme::setCurrent(theme);
    if (!dynamic_cast<AppStyle *>(QApplication::style())) QApplication::setStyle(new AppStyle);
    if (const QFont font = textStyle(TextRole::bodyMedium).font(); font != QApplication::font()) {
        QApplication::setFont(font);
        QApplication::setFont(TextStyle{.size = 12, .weight = 500}.font(), "QTipLabel");
    }
    const QPalette palette = paletteOf(theme);
    QApplication::setPalette(palette);
    QApplication::setPalette(with(palette, QPalette::Base, theme.card), "QAbstractItemView"); // not that of fields
    QApplication::setPalette(with(palette, QPalette::Window, theme.surface), "QDialog");
    QToolTip::setPalette(palette);
    for (QWidget *window : QApplication::topLevelWidgets()) window->update();
}

void fadeToTheme(const AppTheme &theme) {
    if (theme == AppTheme::current()) return;
    for (QWidget *window : QApplication::topLevelWidgets()) crossFade(window);
    applyTheme(theme);
}

void followThemeMode(Scope &scope, QObject *window) {
    scope.watch(chosenThemeProvider, window, [first = true](const AppTheme &theme) mutable {
        if (std::exchange(first, false))
            applyTheme(theme);
        else
            fadeToTheme(theme);
    });
}
