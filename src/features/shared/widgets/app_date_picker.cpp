#include "features/shared/widgets/app_date_picker.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/calendar_view.h"
#include "features/shared/widgets/custom_app_dialog.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<QList<QDate>>;

CalendarOptions calendarFor(const DatePickerOptions &options) {
    QList<QDate> chosen = options.initialDates;
    if (chosen.isEmpty() && options.initialDate) chosen = {*options.initialDate};
    std::ranges::sort(chosen);
    return {.mode = options.multiMode   ? CalendarSelection::days
                    : options.rangeMode ? CalendarSelection::range
                                        : CalendarSelection::day,
            .chosen = chosen,
            .firstDay = options.firstDate,
            .lastDay = options.lastDate,
            .rowHeight = std::max(36, (options.size.height() - 128) / 6)};
}

QWidget *makeContent(const DatePickerOptions &options, const Close &close) {
    auto *content = new QWidget;
    auto *column = new QVBoxLayout(content);
    auto *calendar = new CalendarView(calendarFor(options));
    calendar->setMinimumWidth(options.size.width() - 2 * Space::l);
    column->addWidget(calendar);

    const auto answer = [](const QString &label, ThemeColor color) {
        return new Button(
            label,
            {.kind = ButtonKind::text, .foreground = color, .padding = QSize(14, 10), .weight = 700, .fontSize = 15});
    };
    auto *cancel = answer("CANCEL", &AppTheme::hint), *ok = answer("OK", &AppTheme::textButton);
    QObject::connect(cancel, &Button::clicked, [close] { close(); });
    QObject::connect(ok, &Button::clicked, [close, calendar] { close(calendar->chosen()); });
    auto *row = new QHBoxLayout;
    row->addStretch();
    row->addWidget(cancel);
    row->addWidget(ok);
    column->addLayout(row);
    return content;
}

} // namespace

Task<std::optional<QList<QDate>>> AppDatePicker::pickDate(QWidget *context, DatePickerOptions options) {
    const AppDialogOptions dialog{.maxWidth = options.size.width(),
                                  .showCloseButton = false,
                                  .contentPadding = QMargins(Space::l, Space::l, Space::l, Space::s)};
    return CustomAppDialog::show<QList<QDate>>(context, dialog,
                                               [&options](const Close &close) { return makeContent(options, close); });
}
