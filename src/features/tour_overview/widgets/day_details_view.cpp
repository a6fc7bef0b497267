#include "features/tour_overview/widgets/day_details_view.h"

#include "core/widgets/button.h"
#include "core/widgets/column.h"
#include "core/widgets/divider.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/itinerary/widgets/day_colors.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/dialog_buttons.h"
#include "features/tour_overview/widgets/activity_icon.h"

namespace {

constexpr int widest = 600, margin = 24;

AppIcon iconOf(const QString &label) {
    constexpr std::pair<const char *, AppIcon> icons[] = {
        {"Load-In", AppIcon::truck},         {"Soundcheck", AppIcon::tune},  {"Doors", AppIcon::ticket},
        {"Support", AppIcon::group},         {"Headliner", AppIcon::star},   {"Curfew", AppIcon::clock},
        {"Venue Contact", AppIcon::person},  {"Venue Phone", AppIcon::call}, {"Production Contact", AppIcon::person},
        {"Production Phone", AppIcon::call}, {"Parking", AppIcon::parking},  {"Notes", AppIcon::notes}};
    for (const auto &[name, icon] : icons)
        if (label == QLatin1String(name)) return icon;
    return AppIcon::volume;
}

QWidget *makeLine(const ScheduleLine &line) {
    auto *widget = new QWidget;
    auto *row = rowIn(widget, Space::s);
    const Qt::Alignment place = line.isLong ? Qt::AlignTop : Qt::AlignVCenter;
    auto *label = new TextLabel(line.label + ":", {.color = AppColors::subtleText});
    label->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Preferred);
    row->addWidget(new IconLabel(iconOf(line.label), {.color = AppColors::subtleText, .size = 16}), 0, place);
    row->addWidget(label, 0, place);
    row->addWidget(new TextLabel(line.value, {.weight = 500, .maxLines = line.isLong ? 10 : 1}), 1,
                   line.isLong ? Qt::AlignTop : Qt::Alignment());
    return widget;
}

void addSchedule(QVBoxLayout *column, const QList<ScheduleSection> &schedule) {
    for (const ScheduleSection &section : schedule) {
        if (&section != &schedule.first()) column->addWidget(new Divider);
        column->addWidget(
            new TextLabel(section.heading, {.role = TextRole::titleSmall, .color = AppColors::subtleText}));
        for (const ScheduleLine &line : section.lines) column->addWidget(makeLine(line));
    }
}

QWidget *makeHead(const DayDetails &day, QWidget *close) {
    auto *head = new QWidget;
    auto *row = new QHBoxLayout(head);
    auto *texts = columnIn(new QWidget, Space::xs);
    texts->addWidget(new TextLabel(day.date, {.color = AppColors::subtleText, .weight = 500}));
    texts->addWidget(new TextLabel(day.title, {.role = TextRole::headlineSmall, .weight = 700}));
    if (!day.place.isEmpty()) texts->addWidget(new TextLabel(day.place, {.color = AppColors::subtleText}));
    row->addWidget(texts->parentWidget(), 1);
    row->addWidget(close, 0, Qt::AlignTop);
    return head;
}

QWidget *makeActivity(const DayDetails &day) {
    const ThemeColor color = colorsOf(day.activity, day.isConfirmed).ink;
    auto *activity = new QWidget;
    auto *row = rowIn(activity, Space::s);
    row->addWidget(new IconLabel(iconOfActivity(day.activity), {.color = color, .size = 20}));
    row->addWidget(new TextLabel(day.activity, {.color = color, .weight = 700}), 1);
    return activity;
}

} // namespace

Task<> showDayDetails(QWidget *context, DayDetails day) {
    const AppDialogOptions options{
        .maxWidth = widest, .showCloseButton = false, .contentPadding = QMargins(margin, margin, margin, margin)};
    co_await CustomAppDialog::show<bool>(context, options, [&day](auto close) {
        auto *content = new QWidget;
        auto *column = columnIn(content, Space::m);
        auto *cross = new IconButton(AppIcon::close, "Close dialog");
        auto *end = new Button("Close", {.kind = ButtonKind::filled, .minimumHeight = ButtonHeight::bar});
        end->setDefault(true);
        for (Button *each : QList<Button *>{cross, end})
            QObject::connect(each, &Button::clicked, each, [close] { close(); });
        column->addWidget(makeHead(day, cross));
        column->addWidget(new Divider);
        column->addWidget(makeActivity(day));
        if (!day.summary.isEmpty()) {
            column->addWidget(new TextLabel("Overview", {.role = TextRole::titleMedium}));
            column->addWidget(new TextLabel(day.summary, {.lineHeight = 1.6}));
        }
        if (day.isConfirmed) {
            column->addWidget(new TextLabel("Confirmed Details", {.role = TextRole::titleMedium}));
            addSchedule(column, day.schedule);
        }
        column->addLayout(dialogButtons({end}));
        return content;
    });
}
