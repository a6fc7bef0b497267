#pragma once
// A subject of the settings page: what it is about, and beside that its controls. In a narrow place they stand below.
//     class AppearanceSection : public SettingsSection {
//     public:
//         explicit AppearanceSection(Scope &scope)
//             : SettingsSection("Appearance", "Customize how Velquarin looks on your device.", makeSwitch(scope)) {}
//     };
#include "core/state/scope.h"
#include "features/settings/domain/app_settings.h"

#include <QWidget>

enum class ControlsPlace { Beside, Below }; // the heading

class SettingsSection : public QWidget {
public:
    SettingsSection(const QString &title, const QString &description, QWidget *controls,
                    ControlsPlace place = ControlsPlace::Beside, QWidget *parent = nullptr);
};

QWidget *settingsHeading(const QString &title, const QString &description);

// Shows the controls while there are settings, and tells them each change; else a spinner, or why there are none.
QWidget *withSettings(Scope &scope, QWidget *controls, std::function<void(const AppSettings &settings)> show);
