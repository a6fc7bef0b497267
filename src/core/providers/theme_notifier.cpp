#include "core/providers/theme_notifier.h"

#include "core/platform/desktop_settings.h"
#include "core/platform/local_boxes.h"

namespace {

constexpr auto box = "settings", key = "theme_mode";

} // namespace

QString storedForm(ThemeMode mode) {
    switch (mode) {
    case ThemeMode::system:
        return "ThemeMode.system";
    case ThemeMode::light:
        return "ThemeMode.light";
    case ThemeMode::dark:
        return "ThemeMode.dark";
    }
    Q_UNREACHABLE();
}

ThemeMode parseThemeMode(const QString &text) {
    for (const ThemeMode mode : {ThemeMode::system, ThemeMode::light})
        if (text == storedForm(mode)) return mode;
    return ThemeMode::dark;
}

void ThemeNotifier::started() {
    const Json stored = scope.read(localBoxesProvider)->open(box)->value(key);
    if (stored.isText()) setState(parseThemeMode(stored.text()));
}

Task<> ThemeNotifier::setTheme(ThemeMode mode) {
    if (mode == state()) co_return;
    const ThemeMode before = state();
    setState(mode);
    try {
        co_await scope.read(localBoxesProvider)->open(box)->set(key, storedForm(mode));
    } catch (const std::exception &) {
        if (state() == mode) setState(before);
        throw;
    }
    if (record) record(storedForm(mode));
}

bool isThemeDark(Ref &ref) {
    const ThemeMode mode = ref.watch(themeProvider);
    return mode == ThemeMode::system ? ref.watch(desktopIsDarkProvider) : mode == ThemeMode::dark;
}
