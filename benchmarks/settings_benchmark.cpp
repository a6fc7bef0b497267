// The settings page of a user with guests and many tours: its first picture, and that of each category.
#include "generated_tour.h"
#include "tour_window.h"

#include "app/settings_screen.h"
#include "features/guests/providers/guest_list_notifier.h"
#include "features/settings/providers/settings_notifier.h"

int main(int argc, char **argv) {
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication application(argc, argv);
    TourWindow window(generatedTour(0));
    QList<Guest> guests;
    for (int i = 0; i < 20; ++i) {
        Guest guest;
        guest.id = i + 1;
        guest.name = QString("Guest %1").arg(i);
        guest.email = QString("guest%1@example.org").arg(i);
        guest.allowPlan = guest.allowContracts = true;
        guests << guest;
    }
    window.scope.provide(guestListProvider, AsyncValue<QList<Guest>>::loaded(guests));
    window.scope.provide(settingsProvider, AsyncValue<AppSettings>::loaded({}));

    const auto open = [&window] {
        qDeleteAll(window.findChildren<QWidget *>(Qt::FindDirectChildrenOnly));
        window.layout()->addWidget(new SettingsScreen(window.scope));
    };
    window.measure("first picture", 9, 50, [&](int) { open(); });
    for (const char *category :
         {"Preferences & Display", "Email & Notifications", "Templates & Production", "System & Data"}) {
        open();
        for (int turn = 0; turn < 4; ++turn) QCoreApplication::processEvents();
        const auto tabs = window.findChildren<QAbstractButton *>();
        const auto tab = std::ranges::find(tabs, QString(category), &QAbstractButton::text);
        window.measure(category, 1, 50, [&](int) { (*tab)->click(); });
    }
}
