#pragma once
// Whether the application looks light or dark, or follows the desktop. Kept in the installation's box "settings", which
// is read before the first window, and told to the user's settings.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <functional>

enum class ThemeMode { system, light, dark };

QString storedForm(ThemeMode mode);            // "ThemeMode.dark"
ThemeMode parseThemeMode(const QString &text); // dark when it is none of the three stored forms

class ThemeNotifier : public Notifier<ThemeMode> {
public:
    explicit ThemeNotifier(Ref &ref) : Notifier(ref, ThemeMode::dark) {}
    void started() override;

    // The screens follow at once; ready when it is stored. Fails, and goes back, when it can't be.
    Task<> setTheme(ThemeMode mode);

    // Who else keeps the mode; gets its stored form at each change.
    void recordIn(std::function<void(const QString &)> settings) { record = std::move(settings); }

private:
    std::function<void(const QString &)> record;
};

inline constexpr NotifierProvider<ThemeNotifier> themeProvider;

bool isThemeDark(Ref &ref);
inline constexpr Derived<bool> themeIsDarkProvider{&isThemeDark}; // with the desktop's choice when the mode is system
