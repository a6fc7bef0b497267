#include "features/tours/presentation/reminder_item.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/accessible_role.h"
#include "core/widgets/button.h"
#include "core/widgets/follow_font.h"
#include "core/widgets/one_line.h"
#include "core/widgets/text_label.h"
#include "core/widgets/tool_tip.h"
#include "features/shared/widgets/app_tap_area.h"

#include <QBoxLayout>
#include <QLineEdit>

namespace {

constexpr double textSize = 14;

} // namespace

ReminderItem::ReminderItem(Actions actions)
    : title(new TextLabel({}, {.size = textSize})),
      time(new TextLabel({}, {.role = TextRole::bodySmall})),
      titleArea(new AppTapArea(title, {.borderRadius = Radius::small, .reachedByKeyboard = false})),
      timeArea(new AppTapArea(time, {.borderRadius = Radius::small})),
      field(new QLineEdit),
      controls(new QWidget) {
    setAccessibleRole(this, QAccessible::Grouping);
    field->setFrame(false);
    field->setPlaceholderText("Reminder text...");
    field->setAccessibleName("Reminder text");
    followFont(this, [this] { field->setFont(title->look().style().font()); });
    nameControl(timeArea, "Edit Time");

    auto *texts = new QVBoxLayout;
    texts->setSpacing(2);
    texts->addWidget(titleArea);
    texts->addWidget(field);
    texts->addWidget(timeArea, 0, Qt::AlignLeft);
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(Space::s, Space::xs, 0, Space::xs);
    row->addLayout(texts, 1);
    row->setAlignment(texts, Qt::AlignVCenter);
    row->addSpacing(Space::s);

    auto *inControls = new QHBoxLayout(controls);
    const auto add = [&](AppIcon icon, const QString &toolTip, ThemeColor color, std::function<void(Reminder)> run) {
        auto *button = new IconButton(icon, toolTip, {.foreground = color, .iconSize = 20});
        connect(button, &Button::clicked, this, [this, run = std::move(run)] { run(*reminder); });
        inControls->addWidget(button);
        return button;
    };
    editTime = add(AppIcon::event, "Edit Time", &AppTheme::hint, actions.move);
    mark = add(AppIcon::checkCircleOutline, "Mark Done", AppColors::subtleText, actions.mark);
    edit = add(AppIcon::edit, "Edit", &AppTheme::selectedTab, [this, actions](const Reminder &reminder) {
        editing ? actions.save(reminder) : actions.edit(reminder);
    });
    removal = add(AppIcon::trash, "Delete", AppColors::errorText, actions.remove);
    QSizePolicy keepsPlace = removal->sizePolicy(); // else a double click on "Save" would hit "Delete"
    keepsPlace.setRetainSizeWhenHidden(true);
    removal->setSizePolicy(keepsPlace);
    connect(titleArea, &AppTapArea::clicked, this, [this, run = actions.edit] { run(*reminder); });
    connect(timeArea, &AppTapArea::clicked, this, [this, run = actions.move] { run(*reminder); });
    keepInOneLine(field);
    connect(field, &QLineEdit::returnPressed, this, [this, run = actions.save] { run(*reminder); });
}

void ReminderItem::setRecord(const Shared<Reminder> &record) { reminder = record; }

void ReminderItem::refresh(const DateTime &now, const DateFormat &format) {
    isDone = reminder->isDone(now);
    title->setText(reminder->text);
    time->setText(reminder->dateTime ? format(*reminder->dateTime) : QString());
    react();
}

void ReminderItem::setEditing(bool on) {
    editing = on;
    if (on) field->setText(reminder->text);
    react();
    if (on) field->setFocus();
}

QString ReminderItem::text() const { return field->text(); }

void ReminderItem::react() {
    const std::optional<ThemeColor> faded = isDone ? std::optional<ThemeColor>(&AppTheme::hint) : std::nullopt;
    title->setLook({.color = faded, .size = textSize, .struckOut = isDone});
    time->setLook({.role = TextRole::bodySmall, .color = faded});
    titleArea->setVisible(!editing);
    field->setVisible(editing);
    timeArea->setVisible(reminder->dateTime.has_value());

    const auto show = [](IconButton *button, AppIcon icon, const QString &name) {
        button->setIcon(icon);
        nameControl(button, name);
    };
    ButtonLook markLook = mark->look();
    markLook.foreground = reminder->isCompleted ? ThemeColor(&AppTheme::primary) : ThemeColor(AppColors::subtleText);
    mark->setLook(markLook);
    editTime->setVisible(editing);
    mark->setVisible(!editing && !reminder->dateTime);
    show(mark, reminder->isCompleted ? AppIcon::checkCircle : AppIcon::checkCircleOutline,
         reminder->isCompleted ? "Mark Undone" : "Mark Done");
    show(edit, editing ? AppIcon::save : AppIcon::edit, editing ? "Save" : "Edit");
    removal->setVisible(!editing);
}
