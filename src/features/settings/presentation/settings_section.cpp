#include "features/settings/presentation/settings_section.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/column.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tile_layout.h"
#include "features/settings/providers/settings_notifier.h"

namespace {

constexpr int roomForBoth = 640; // side by side

} // namespace

QWidget *settingsHeading(const QString &title, const QString &description) {
    auto *heading = new QWidget;
    auto *column = columnIn(heading, Space::xs);
    column->addWidget(new TextLabel(title, {.role = TextRole::titleMedium, .weight = 700}));
    column->addWidget(new TextLabel(description, {.color = AppColors::subtleText}));
    return heading;
}

SettingsSection::SettingsSection(const QString &title, const QString &description, QWidget *controls,
                                 ControlsPlace place, QWidget *parent)
    : QWidget(parent) {
    setAccessibleRole(this, QAccessible::Grouping);
    setAccessibleName(title);
    const bool isBeside = place == ControlsPlace::Beside;
    auto *parts = new TileLayout(this, {.spacing = Space::xl,
                                        .runSpacing = Space::m,
                                        .equalHeights = false,
                                        .breakpoints = {isBeside ? roomForBoth : QWIDGETSIZE_MAX}});
    parts->addWidget(settingsHeading(title, description));
    parts->addWidget(controls);
}

QWidget *withSettings(Scope &scope, QWidget *controls, std::function<void(const AppSettings &)> show) {
    auto *place = new QWidget;
    auto *waiting = new Spinner;
    auto *failure = new TextLabel({}, {.color = AppColors::errorText});
    auto *column = columnIn(place);
    column->addWidget(waiting, 0, Qt::AlignLeft);
    column->addWidget(failure);
    column->addWidget(controls);
    scope.watch(settingsProvider, place, [=](const AsyncValue<AppSettings> &settings) {
        waiting->setVisible(!settings.hasValue() && !settings.hasError());
        failure->setVisible(!settings.hasValue() && settings.hasError());
        failure->setText("Error: " + settings.error);
        controls->setVisible(settings.hasValue());
        if (settings.hasValue()) show(*settings.data);
    });
    return place;
}
