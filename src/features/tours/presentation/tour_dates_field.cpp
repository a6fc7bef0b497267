#include "features/tours/presentation/tour_dates_field.h"

#include "core/providers/today_notifier.h"
#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "core/widgets/wrap_layout.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/app_tap_area.h"
#include "features/shared/widgets/custom_app_dialog.h"
#include "features/shared/widgets/custom_dropdown.h"

#include <QBoxLayout>

namespace {

struct Mode {
    DateSelectionMode mode;
    QString label;
    AppIcon icon;
    QString toolTip;
    QString name, explanation; // in the dialog that explains all
};

const QList<Mode> &allModes() {
    static const QList<Mode> modes{
        {DateSelectionMode::Range, "Range", AppIcon::calendarRange,
         "Select a start and end date for a continuous block of time.", "Range Mode",
         "Select a start and end date for a continuous block of time. Best for traditional tours that run every day."},
        {DateSelectionMode::Specific, "Specific", AppIcon::calendar,
         "Manually pick individual dates. Best for spot dates or irregular schedules.", "Specific Dates",
         "Manually pick individual dates from the calendar. Best for spot dates or irregular schedules."},
        {DateSelectionMode::Rule, "Rules", AppIcon::tune,
         "Define a range and a pattern (e.g., Fridays & Saturdays only).", "Rule Mode",
         "Define a start/end range and a pattern (e.g., \"Fridays and Saturdays only\"). The system will automatically "
         "generate the tour dates for you."},
    };
    return modes;
}

ButtonLook modeLook(const Mode &mode, bool withIcon) {
    return {.kind = ButtonKind::segmented,
            .icon = withIcon ? std::optional(mode.icon) : std::nullopt,
            .padding = QSize(14, 10)};
}

QWidget *makeExplanation(const Mode &mode) {
    auto *entry = new QWidget;
    auto *row = new QHBoxLayout(entry);
    row->setSpacing(Space::l);
    row->addWidget(new IconLabel(mode.icon, {.color = &AppTheme::primary}), 0, Qt::AlignTop);
    auto *texts = new QVBoxLayout;
    texts->setSpacing(Space::xs);
    texts->addWidget(new TextLabel(mode.name, {.weight = 700}));
    texts->addWidget(new TextLabel(mode.explanation, {.color = &AppTheme::hint}));
    row->addLayout(texts, 1);
    return entry;
}

Task<> explainModes(QWidget *context) {
    const AppDialogOptions options{.badge = AppIcon::calendarRange, .title = "Date Selection Modes", .maxWidth = 500};
    co_await CustomAppDialog::show<bool>(context, options, [](auto) {
        auto *entries = new QWidget;
        auto *column = new QVBoxLayout(entries);
        column->setSpacing(Space::xl);
        for (const Mode &mode : allModes()) column->addWidget(makeExplanation(mode));
        return entries;
    });
}

ButtonLook weekdayLook(bool isChosen) {
    const ThemeColor accent = &AppTheme::primary;
    return {.kind = ButtonKind::outlined,
            .background = isChosen ? accent : ThemeColor(&AppTheme::card),
            .foreground = isChosen ? ThemeColor(&AppTheme::onPrimary) : ThemeColor(&AppTheme::text),
            .border = isChosen ? accent : ThemeColor(&AppTheme::divider),
            .padding = QSize(0, 0),
            .radius = 18};
}

} // namespace

TourDatesField::TourDatesField(Scope &scope, Spec wanted)
    : scope(scope),
      spec(std::move(wanted)),
      error(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::errorText})) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::m);
    column->addWidget(makeModes(), 0, Qt::AlignHCenter);
    if (spec.explainsModes) {
        auto *help = new Button("What do these do?", {.kind = ButtonKind::text, .icon = AppIcon::help});
        connect(help, &Button::clicked, this, [this] { (void)explainModes(this); });
        column->addWidget(help, 0, Qt::AlignHCenter);
    }
    column->addWidget(makeBox());
    column->addWidget(makeWarning());
    column->addWidget(makeRule());
    column->addWidget(error);
    error->setContentsMargins(14, 0, 14, 0); // as the errors of text fields
    set(spec.dates);
    setFocusProxy(box);
    scope.watch(todayProvider, this, [this](QDate today) { warning->setVisible(isPast(chosen, today)); });
}

void TourDatesField::setError(const QString &message) {
    error->setText(message);
    error->setVisible(!message.isEmpty());
    ruleResult->setVisible(message.isEmpty()); // which says the same
}

QWidget *TourDatesField::makeModes() {
    auto *segments = new QWidget;
    auto *row = new QHBoxLayout(segments);
    for (const Mode &mode : allModes()) {
        auto *button = new Button(mode.label, modeLook(mode, true));
        button->setMinimumWidth(1); // a large text is cut in a narrow window
        setPlainToolTip(button, mode.toolTip);
        button->setCheckable(true); // not exclusive: the arrow keys would pass through a mode that clears the dates
        connect(button, &Button::clicked, this, [this, wanted = mode.mode] { choose(inMode(chosen, wanted)); });
        modes << button;
        row->addWidget(button);
    }
    return segments;
}

QWidget *TourDatesField::makeBox() {
    label = new TextLabel({}, {.role = TextRole::bodySmall, .color = &AppTheme::hint, .maxLines = 1});
    text = new TextLabel;
    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    auto *heading = new QHBoxLayout;
    heading->setSpacing(Space::xs);
    heading->addWidget(label);
    if (spec.required)
        heading->addWidget(new TextLabel("*", {.role = TextRole::bodySmall, .color = AppColors::errorText}));
    heading->addStretch(1);
    texts->addLayout(heading);
    texts->addWidget(text);
    auto *card =
        new Card({.background = &AppTheme::inputFill, .border = &AppTheme::divider, .radius = Radius::control});
    auto *row = new QHBoxLayout(card);
    row->setContentsMargins(14, 10, 14, 10);
    row->setSpacing(Space::m);
    row->addWidget(new IconLabel(AppIcon::calendar, {.color = &AppTheme::hint, .size = 20}));
    row->addLayout(texts, 1);
    box = new AppTapArea(card, {.borderRadius = Radius::control});
    connect(box, &AppTapArea::clicked, this, [this] { (void)pick(); });
    return box;
}

QWidget *TourDatesField::makeWarning() {
    warning = new QWidget;
    auto *row = new QHBoxLayout(warning);
    row->setSpacing(Space::s);
    row->addWidget(new IconLabel(AppIcon::warning, {.color = AppColors::errorText, .size = 18}));
    row->addWidget(new TextLabel("Warning: Selected date(s) are in the past.",
                                 {.role = TextRole::bodySmall, .color = AppColors::errorText}),
                   1);
    return warning;
}

QWidget *TourDatesField::makeRule() {
    frequency = new CustomDropdown<int>(
        {.label = "Frequency",
         .items = {{1, "Every Week"}, {2, "Every 2 Weeks"}, {3, "Every 3 Weeks"}, {4, "Every 4 Weeks"}},
         .onChanged = [this](int weeks) { choose(withRuleFrequency(chosen, weeks)); },
         .contentPadding = {14, 12}});
    ruleResult = new AppInfoBox({});
    rule = new QWidget;
    auto *column = new QVBoxLayout(rule);
    column->setSpacing(Space::m);
    column->addWidget(new TextLabel("Repeat every:", {.weight = 600}));
    column->addWidget(makeWeekdays());
    column->addWidget(frequency);
    column->addWidget(ruleResult);
    return rule;
}

QWidget *TourDatesField::makeWeekdays() {
    auto *days = new QWidget;
    auto *row = new WrapLayout(days, {Space::s, Space::s});
    for (int weekday = 1; weekday <= 7; ++weekday) {
        const QString name = QLocale::c().dayName(weekday);
        auto *button = new Button(name.left(1), weekdayLook(false));
        button->setFixedSize(36, 36);
        button->setCheckable(true);
        nameControl(button, name);
        connect(button, &Button::clicked, this, [this, weekday] { choose(withRuleDay(chosen, weekday)); });
        weekdays << button;
        row->addWidget(button);
    }
    return days;
}

void TourDatesField::set(TourDates dates) {
    chosen = std::move(dates);
    setError({});
    const bool isRule = chosen.mode == DateSelectionMode::Rule;
    for (int i = 0; i < modes.size(); ++i) modes[i]->setChecked(allModes()[i].mode == chosen.mode);
    label->setText(isRule ? "Date Range Bounds" : "Tour Dates");
    text->setText(textOf(chosen, scope.read(dateFormatProvider)));
    box->setAccessibleName(label->text() + ": " + text->text());
    warning->setVisible(isPast(chosen, scope.read(todayProvider)));
    rule->setVisible(isRule && chosen.start);
    for (int i = 0; i < weekdays.size(); ++i) {
        const bool isChosen = chosen.ruleDays.contains(i + 1);
        weekdays[i]->setChecked(isChosen);
        weekdays[i]->setLook(weekdayLook(isChosen));
    }
    frequency->setValue(int(chosen.ruleFrequency));
    if (const QString problem = problemOf(chosen); isRule && !problem.isEmpty())
        ruleResult->setMessage(problem, AppInfoBoxVariant::info);
    else
        ruleResult->setMessage("Generated " + QString::number(chosen.selected.size()) + " specific dates.",
                               AppInfoBoxVariant::success);
}

void TourDatesField::choose(TourDates dates) {
    set(std::move(dates));
    spec.onChanged(chosen);
}

Task<> TourDatesField::pick() {
    const bool isSpecific = chosen.mode == DateSelectionMode::Specific;
    QList<QDate> days;
    if (isSpecific)
        for (const DateTime &day : chosen.selected) days << day.date();
    else
        for (const auto &day : {chosen.start, chosen.end})
            if (day) days << day->date();
    const QDate today = scope.read(todayProvider);
    const auto picked = co_await AppDatePicker::pickDate(this, {.initialDates = days,
                                                                .multiMode = isSpecific,
                                                                .rangeMode = !isSpecific,
                                                                .firstDate = spec.onlyAhead ? today : QDate(2000, 1, 1),
                                                                .lastDate = QDate(2101, 1, 1),
                                                                .today = today,
                                                                .size = AppDatePicker::roomySize(this),
                                                                .radius = Radius::card});
    if (picked) choose(withDays(chosen, *picked));
}

void TourDatesField::resizeEvent(QResizeEvent *) {
    const bool hasRoom = width() >= scaled(380);
    if (std::exchange(hasModeIcons, hasRoom) == hasRoom) return;
    const auto fit = [this] {
        for (int i = 0; i < modes.size(); ++i) modes[i]->setLook(modeLook(allModes()[i], hasModeIcons));
    };
    QMetaObject::invokeMethod(this, fit, Qt::QueuedConnection); // the layout is still at work
}
