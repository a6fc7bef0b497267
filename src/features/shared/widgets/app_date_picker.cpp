#include "features/shared/widgets/app_date_picker.h"

#include "core/theme/app_theme.h"
#include "core/theme/measures.h"
#include "core/widgets/calendar_view.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/picker_buttons.h"
#include "features/shared/widgets/toasts.h"

#include <QBoxLayout>

namespace {

using Close = CustomAppDialog::Closer<QList<QDate>>;

constexpr int aroundTheDays = 139; // of the height: title, weekdays and buttons

QColor background() { return AppTheme::current().isDark() ? QColor(0xFF1E1E1E) : QColor(Qt::white); }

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
            .today = options.today,
            .rowHeight = (options.size.height() - aroundTheDays) / 6};
}

// As wide as wanted, and narrower in a narrow window.
class Content : public QWidget {
public:
    explicit Content(int width) : width(width) {}
    QSize sizeHint() const override { return {width, QWidget::sizeHint().height()}; }

private:
    const int width;
};

QWidget *makeContent(const DatePickerOptions &options, const Close &close) {
    auto *content = new Content(options.size.width() - 2 * Space::l);
    content->setAccessibleName("Choose a Date");
    auto *column = new QVBoxLayout(content);
    auto *calendar = new CalendarView(calendarFor(options));
    column->addWidget(calendar);

    const auto accept = [close, calendar, mayBeNone = options.multiMode] {
        if (mayBeNone || !calendar->meant().isEmpty()) return close(calendar->meant());
        ToastHelper::showErrorToast(calendar, "Choose a day first."); // today's ring looks like a choice
    };
    column->addLayout(pickerButtons([close] { close(); }, accept));
    return content;
}

} // namespace

Task<std::optional<QList<QDate>>> AppDatePicker::pickDate(QWidget *context, DatePickerOptions options) {
    options.size.setWidth(scaled(options.size.width()));
    const AppDialogOptions dialog{.maxWidth = options.size.width(),
                                  .showCloseButton = false,
                                  .contentPadding = QMargins(Space::l, Space::l, Space::l, Space::s),
                                  .background = background,
                                  .radius = options.radius};
    QWidget *content = nullptr;
    const auto picked = CustomAppDialog::show<QList<QDate>>(
        context, dialog, [&](const Close &close) { return content = makeContent(options, close); });
    content->findChild<CalendarView *>()->setFocus();
    return picked;
}

QSize AppDatePicker::roomySize(const QWidget *context) {
    return context->window()->width() > 900 ? QSize(500, 480) : QSize(325, 430);
}
