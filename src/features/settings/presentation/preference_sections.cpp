#include "features/settings/presentation/preference_sections.h"

#include "core/services/notification_service.h"
#include "core/theme/measures.h"
#include "core/widgets/column.h"
#include "core/widgets/text_label.h"
#include "features/auth/providers/account_providers.h"
#include "features/auth/providers/auth_state_notifier.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/settings/domain/account_info.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/shared/widgets/app_key_value_row.h"
#include "features/shared/widgets/custom_dropdown.h"
#include "features/shared/widgets/link_row.h"
#include "features/shared/widgets/switch_row.h"
#include "features/shared/widgets/tell_failure.h"
#include "features/tours/presentation/notification_permission.h"
#include "features/tours/providers/workspace_providers.h"

namespace {

using Choices = QList<DropdownItem<QString>>;

// ---- the account

TextLabel *makeValue() { return new TextLabel({}, {.role = TextRole::bodyLarge, .maxLines = 1}); }

QWidget *makeAccountRows(Scope &scope) {
    auto *rows = new QWidget;
    auto *column = columnIn(rows);
    TextLabel *const name = makeValue(), *const email = makeValue(), *const id = makeValue();
    column->addWidget(new AppKeyValueRow("Username", {}, {.valueView = name}));
    column->addWidget(new AppKeyValueRow("Email", {}, {.valueView = email}));
    column->addWidget(new AppKeyValueRow("User ID", {}, {.valueView = id}));
    const auto show = [=, &scope] {
        const auto mainAccount =
            scope.read(viewingGuestToursProvider) ? scope.read(selectedGuestMainAccountIdProvider) : std::nullopt;
        const AccountInfo account = accountInfo(scope.read(signedInUserProvider), mainAccount);
        name->setText(account.name);
        email->setText(account.email);
        id->setText(account.id);
    };
    scope.watch(signedInUserProvider, rows, [show](const auto &) { show(); });
    scope.watch(viewingGuestToursProvider, rows, [show](bool) { show(); });
    scope.watch(selectedGuestMainAccountIdProvider, rows, [show](const auto &) { show(); });
    return rows;
}

// ---- the look

QWidget *makeThemeSwitch(Scope &scope) {
    auto *row = new SwitchRow({.title = "Dark Mode", .icon = AppIcon::darkMode});
    QObject::connect(row, &SwitchRow::wanted, row, [&scope, row](bool isDark) {
        (void)tellFailure(row, scope.notifier(themeProvider).setTheme(isDark ? ThemeMode::dark : ThemeMode::light));
    });
    scope.watch(themeProvider, row, [row](ThemeMode mode) {
        const bool isDark = mode == ThemeMode::dark;
        row->setChecked(isDark);
        row->setTexts("Dark Mode", isDark ? "Dark mode is on" : "Switch to dark mode");
    });
    return row;
}

// ---- one of several

CustomDropdown<QString> *makeChoice(const QString &hint, const Choices &choices,
                                    const std::function<void(const QString &)> &choose) {
    return new CustomDropdown<QString>({.items = choices, .onChanged = choose, .hint = hint});
}

QWidget *makeDateFormats(Scope &scope) {
    Choices choices;
    for (const auto &[pattern, example] : {std::pair{"MMM d, yyyy", "Sep 3, 2025"},
                                           {"MMMM d, yyyy", "September 3, 2025"},
                                           {"d MMM yyyy", "3 Sep 2025"},
                                           {"d MMMM yyyy", "3 September 2025"},
                                           {"yyyy-MM-dd", "2025-09-03"},
                                           {"dd/MM/yyyy", "03/09/2025"},
                                           {"MM/dd/yyyy", "09/03/2025"}})
        choices << DropdownItem<QString>{pattern, QString("%1 (%2)").arg(example, pattern)};
    auto *place = new QWidget;
    auto *list = makeChoice("Select Date Format", choices, [&scope, place](const QString &pattern) {
        (void)tellFailure(place, scope.notifier(settingsProvider).setDateFormat(pattern));
    });
    columnIn(place)->addWidget(
        withSettings(scope, list, [list](const AppSettings &settings) { list->setValue(settings.dateFormat); }));
    return place;
}

QWidget *makeSortOrders(Scope &scope) {
    auto *place = new QWidget;
    auto *list =
        makeChoice("Select Sort Order",
                   {{"dateCreated", "Date Created"}, {"tourDate", "Tour Date"}, {"alphabetical", "Alphabetical"}},
                   [&scope, place](const QString &order) {
                       scope.write(tourSortOrderProvider, tourSortOrderNamed(order));
                       (void)tellFailure(place, scope.notifier(settingsProvider).setDefaultTourSortOrder(order));
                   });
    columnIn(place)->addWidget(list);
    scope.watch(settingsProvider, list, [list](const AsyncValue<AppSettings> &settings) {
        list->setValue(settings.value().defaultTourSortOrder);
    });
    return place;
}

QWidget *makeItineraryViews(Scope &scope) {
    auto *place = new QWidget;
    auto *list =
        makeChoice("Select Default View", {{"calendar", "Calendar View"}, {"list", "List View"}},
                   [&scope, place](const QString &view) {
                       (void)tellFailure(place, scope.notifier(settingsProvider).setDefaultItineraryView(view));
                   });
    columnIn(place)->addWidget(list);
    scope.watch(settingsProvider, list, [list](const AsyncValue<AppSettings> &settings) {
        list->setValue(settings.value().defaultItineraryView);
    });
    return place;
}

// ---- notifications

Task<> turnOff(Scope &scope) {
    SettingsNotifier &settings = scope.notifier(settingsProvider);
    co_await settings.kept(settings.setNotificationsEnabled(false));
    co_await scope.read(notificationServiceProvider)->cancelAllNotifications();
}

QWidget *makeNotificationSwitch(Scope &scope) {
    auto *row = new SwitchRow({.title = "Reminders and alerts",
                               .description = "Shown on this computer while Velquarin is open.",
                               .icon = AppIcon::bell});
    QObject::connect(row, &SwitchRow::wanted, row, [&scope, row](bool on) {
        (void)tellFailure(row, on ? triggerNotificationPermissionFlow(row, scope) : turnOff(scope),
                          "The notifications could not be changed: ");
    });
    return withSettings(scope, row,
                        [row](const AppSettings &settings) { row->setChecked(settings.notificationsEnabled); });
}

// ---- guests

struct GuestDefault {
    AppIcon icon;
    const char *title, *description;
    bool AppSettings::*isOn;
    Task<> (SettingsNotifier::*set)(bool on);
};

const GuestDefault guestDefaults[] = {
    {AppIcon::route, "Show Plan", "Allow guests to view the Plan tab.", &AppSettings::allowPlan,
     &SettingsNotifier::setAllowPlan},
    {AppIcon::press, "Show Promote", "Allow guests to view the Promote tab.", &AppSettings::allowPromote,
     &SettingsNotifier::setAllowPromote},
    {AppIcon::contract, "Show Contracts", "Allow guests to view the Contracts tab and documents.",
     &AppSettings::allowGuestContracts, &SettingsNotifier::setAllowGuestContracts},
    {AppIcon::invoice, "Show Financials/Invoices", "Allow guests to view the Invoices tab and financial data.",
     &AppSettings::allowGuestFinancials, &SettingsNotifier::setAllowGuestFinancials},
    {AppIcon::lock, "Read-Only Mode", "Prevent creating, editing, or deleting tours. Ideal for view-only access.",
     &AppSettings::isReadOnlyMode, &SettingsNotifier::setReadOnlyMode},
};

QWidget *makeGuestDefaults(Scope &scope) {
    auto *rows = new QWidget;
    auto *column = columnIn(rows, Space::xs);
    QList<std::pair<SwitchRow *, bool AppSettings::*>> shown;
    for (const GuestDefault &each : guestDefaults) {
        auto *row = new SwitchRow({.title = each.title, .description = each.description, .icon = each.icon});
        column->addWidget(row);
        shown.append({row, each.isOn});
        QObject::connect(row, &SwitchRow::wanted, row, [&scope, row, set = each.set](bool on) {
            (void)tellFailure(row, (scope.notifier(settingsProvider).*set)(on));
        });
    }
    return withSettings(scope, rows, [shown](const AppSettings &settings) {
        for (const auto &[row, isOn] : shown) row->setChecked(settings.*isOn);
    });
}

} // namespace

AccountInfoSection::AccountInfoSection(Scope &scope)
    : SettingsSection("Account Information", "Whose tours and settings these are.", makeAccountRows(scope)) {}

AppearanceSection::AppearanceSection(Scope &scope)
    : SettingsSection("Appearance", "Customize how Velquarin looks on your device.", makeThemeSwitch(scope)) {}

DateFormatSettingsSection::DateFormatSettingsSection(Scope &scope)
    : SettingsSection("Date Format", "Choose how dates are displayed throughout the app.", makeDateFormats(scope)) {}

TourSortOrderSection::TourSortOrderSection(Scope &scope)
    : SettingsSection("Default Tour Sort Order", "Choose how tours are sorted in the sidebar and My Tours page.",
                      makeSortOrders(scope)) {}

ItinerarySettingsSection::ItinerarySettingsSection(Scope &scope)
    : SettingsSection("Default Itinerary View", "Choose whether the tour itinerary defaults to List or Calendar view.",
                      makeItineraryViews(scope)) {}

NotificationSettingsSection::NotificationSettingsSection(Scope &scope)
    : SettingsSection("Enable Notifications", "Manage app reminders and alerts.", makeNotificationSwitch(scope)) {}

GuestAccessSection::GuestAccessSection(Scope &scope)
    : SettingsSection("Default Guest Permissions", "Control what guest users or collaborators can view and edit.",
                      makeGuestDefaults(scope)) {}

AdvanceTemplatesSection::AdvanceTemplatesSection(Scope &scope) {
    auto *row = new LinkRow(AppIcon::documentTemplate, "Advance Templates",
                            "Create and manage dynamic form templates for show advances.");
    columnIn(this)->addWidget(row);
    connect(row, &LinkRow::clicked, this, [&scope] { scope.write(advanceTemplatesListVisibleProvider, true); });
}
