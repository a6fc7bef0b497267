#pragma once
// The subjects of the settings page that show a few values and change each with one call.
#include "features/settings/presentation/settings_section.h"

class AccountInfoSection : public SettingsSection {
public:
    explicit AccountInfoSection(Scope &scope);
};

class AppearanceSection : public SettingsSection {
public:
    explicit AppearanceSection(Scope &scope);
};

class DateFormatSettingsSection : public SettingsSection {
public:
    explicit DateFormatSettingsSection(Scope &scope);
};

class TourSortOrderSection : public SettingsSection {
public:
    explicit TourSortOrderSection(Scope &scope);
};

class ItinerarySettingsSection : public SettingsSection {
public:
    explicit ItinerarySettingsSection(Scope &scope);
};

class NotificationSettingsSection : public SettingsSection {
public:
    explicit NotificationSettingsSection(Scope &scope);
};

class GuestAccessSection : public SettingsSection { // what new guests may do
public:
    explicit GuestAccessSection(Scope &scope);
};

class AdvanceTemplatesSection : public QWidget {
public:
    explicit AdvanceTemplatesSection(Scope &scope);
};
