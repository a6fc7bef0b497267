#include "features/tour_overview/widgets/fuel_price_dialog.h"

#include "core/utils/number_format.h"
#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/text_field.h"
#include "features/settings/providers/fuel_settings_notifier.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/shared/widgets/tell_failure.h"

Task<> askForFuelPrice(QWidget *context, Scope &scope) {
    const QPointer<QWidget> screen = context;
    const FuelSettingsState fuel = scope.read(fuelSettingsProvider);
    const AppDialogOptions options{
        .badge = AppIcon::fuel, .title = "Update Fuel Price", .maxWidth = 450, .showCloseButton = false};
    const auto price = co_await CustomAppDialog::show<double>(context, options, [&fuel](auto close) {
        auto *content = new QWidget;
        auto *column = columnIn(content, Space::xl);
        auto *field = new TextField({.label = fuel.isMetric ? "Price per Liter" : "Price per Gallon",
                                     .text = fixedDecimals(fuel.shownPrice(), 2),
                                     .icon = AppIcon::money});
        field->lineEdit()->setInputMethodHints(Qt::ImhFormattedNumbersOnly);
        auto *cancel = new Button("Cancel", {.kind = ButtonKind::outlined, .minimumHeight = ButtonHeight::bar});
        auto *update = new Button("Update", {.kind = ButtonKind::filled, .minimumHeight = ButtonHeight::bar});
        column->addWidget(field);
        column->addLayout(dialogButtons({cancel, update}));
        const QString before = field->text();
        close.holdsInput([field, before] { return field->text() != before; });
        const auto finish = [field, close, before, fuel] {
            if (field->text() == before) return close(); // it may have more decimals
            if (const auto typed = fuelPriceIn(field->text())) return close(fuel.perLiter(*typed));
            field->setError("Enter a price such as 1.85.");
        };
        QObject::connect(cancel, &Button::clicked, cancel, [close] { close(); });
        QObject::connect(update, &Button::clicked, update, finish);
        QObject::connect(field, &TextField::submitted, field, finish);
        QObject::connect(field, &TextField::textEdited, field, [field] { field->setError({}); });
        field->selectAll();
        return content;
    });
    if (price) co_await tellFailure(screen, scope.notifier(fuelSettingsProvider).updatePrice(*price));
}
