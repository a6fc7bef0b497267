#include "features/shows/widgets/advance_schedule.h"

#include "core/widgets/button.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/text_label.h"
#include "features/settings/presentation/section_icons.h"
#include "features/settings/providers/date_format_provider.h"
#include "features/shared/widgets/app_date_picker.h"
#include "features/shared/widgets/app_info_box.h"
#include "features/shared/widgets/app_time_picker.h"
#include "features/shared/widgets/read_only_guard.h"
#include "features/shared/widgets/responsive_form_fields.h"
#include "features/tours/domain/agreed_details.h"
#include "features/tours/presentation/tour_text.h"

#include <QShortcut>

namespace {

constexpr int widthOfTime = 150, widthOfText = 260;

TourText textOf(const QString &venueKey, const QString &fieldId) {
    return {.read =
                [venueKey, fieldId](const Tour &tour) {
                    const auto show = showAt(tour, venueKey);
                    return show ? advanceValue(*show, fieldId) : QString();
                },
            .write =
                [venueKey, fieldId](Tour tour, const QString &text) {
                    return withShow(std::move(tour), venueKey,
                                    [&](ShowSchedule &show) { setAdvanceValue(show, fieldId, text); });
                }};
}

void enter(TextField *field, const QString &text) { // as if it had been typed
    field->setText(text);
    Q_EMIT field->textEdited(text);
    Q_EMIT field->editingFinished();
}

Task<> pickTime(QPointer<TextField> field) {
    const QTime now = timeIn(field->text());
    const auto time = co_await AppTimePicker::pickTime(field, now.isValid() ? now : QTime(19, 0));
    if (time && field) enter(field, time->toString("HH:mm"));
}

Task<> pickDay(QPointer<TextField> field, DateFormat format, QDate dayOfShow) {
    const auto days = co_await AppDatePicker::pickDate(field, {.initialDate = dayOfShow});
    if (days && !days->isEmpty() && field) enter(field, format(DateTime(days->first())));
}

} // namespace

AdvanceSchedule::AdvanceSchedule(Scope &scope, ShowPlace show)
    : scope(scope), place(std::move(show)), hint(new AppInfoBox({})) {
    columnIn(this, Space::l)->addWidget(hint);
}

void AdvanceSchedule::tell(const ShowSchedule &show, bool isReadOnly) {
    const AdvanceTemplate form = advanceForm(show);
    if (shown != form.toMap()) {
        shown = form.toMap();
        for (ReadOnlyGuard *former : {fields, notes}) {
            if (!former) continue;
            former->hide();
            former->deleteLater();
        }
        layout()->addWidget(fields = new ReadOnlyGuard(makeForm(form)));
        notes = show.activeAdvanceTemplate
                    ? nullptr
                    : new ReadOnlyGuard(makeSection({.title = "Notes for the day",
                                                     .fields = {shared(AdvanceField{"notes", "Notes", "multiline"})},
                                                     .iconName = "fileText"}));
        if (notes) layout()->addWidget(notes);
    }
    const bool isAgreed = advanceState(show) == AdvanceState::Agreed;
    hint->setMessage(isAgreed ? "These details are locked as agreed with the venue."
                              : "Somebody changed these details while they were locked as agreed. Look at them, then "
                                "lock them again.",
                     AppInfoBoxVariant::info);
    hint->setVisible(isAgreed || isReopened(show));
    fields->setReadOnly(isReadOnly || isAgreed);
    if (notes) notes->setReadOnly(isReadOnly);
}

QWidget *AdvanceSchedule::makeForm(const AdvanceTemplate &form) {
    auto *sections = new QWidget;
    auto *column = columnIn(sections, Space::l);
    for (const auto &section : form.sections) column->addWidget(makeSection(*section));
    return sections;
}

QWidget *AdvanceSchedule::makeSection(const AdvanceSection &section) {
    auto *card = new Card({.radius = Radius::large});
    auto *column = columnIn(card, Space::m);
    column->setContentsMargins(Space::l, Space::l, Space::l, Space::l);
    auto *title = new QHBoxLayout;
    title->setSpacing(Space::s);
    title->addWidget(new IconLabel(sectionIcon(section.iconName), {.color = AppColors::subtleText, .size = 18}));
    title->addWidget(new TextLabel(section.title, {.role = TextRole::titleMedium}), 1);
    column->addLayout(title);
    QList<QWidget *> inputs;
    for (const auto &field : section.fields) inputs << makeField(*field);
    const int columns = int(std::clamp<qint64>(section.columns, 1, 3));
    column->addWidget(new ResponsiveFormFields(
        inputs,
        {.maxColumns = columns, .minFieldWidth = columns > 2 ? widthOfTime : widthOfText, .runSpacing = Space::m}));
    return card;
}

QWidget *AdvanceSchedule::makeField(const AdvanceField &field) {
    const bool isLong = field.type == "multiline";
    auto *input = new TourTextField(scope, place.tourId, textOf(place.venueKey, field.id),
                                    {.label = field.label, .lines = isLong ? 3 : 1, .grows = isLong});
    const bool isTime = field.type == "time";
    if (!isTime && field.type != "date") return input;
    auto *pick = new IconButton(isTime ? AppIcon::clock : AppIcon::calendar,
                                (isTime ? "Pick a time: " : "Pick a day: ") + field.label,
                                {.foreground = &AppTheme::hint, .iconSize = 18, .minimumHeight = ButtonHeight::row});
    pick->setFocusPolicy(Qt::ClickFocus); // the Tab key goes on to the next time
    new QShortcut(QKeySequence("Alt+Down"), input, pick, &Button::click, Qt::WidgetWithChildrenShortcut);
    input->addTrailing(pick);
    connect(pick, &Button::clicked, input, [this, input, isTime] {
        if (isTime) return (void)pickTime(input);
        const auto show = latestShow(scope, place);
        (void)pickDay(input, scope.read(dateFormatProvider), show ? show->date.date() : QDate::currentDate());
    });
    return input;
}
