#include "features/tour_setup/presentation/processing_row.h"

#include "core/async/clock.h"
#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/widgets/icon_label.h"
#include "core/widgets/spinner.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

namespace {

struct StatusLook {
    AppIcon icon;
    ThemeColor color;
    const char *name;
};

StatusLook lookOf(ProcessingStatus status) {
    switch (status) {
    case ProcessingStatus::Completed:
        return {AppIcon::checkCircle, &AppTheme::primary, "Done"};
    case ProcessingStatus::Error:
        return {AppIcon::cancel, AppColors::errorText, "Failed"};
    case ProcessingStatus::Skipped:
        return {AppIcon::removeCircle, &AppTheme::hint, "Left out"};
    case ProcessingStatus::InProgress:
        return {AppIcon::loading, &AppTheme::primary, "In progress"};
    case ProcessingStatus::Pending:
        break;
    }
    return {AppIcon::pending, AppColors::subtleText, "Not begun"};
}

TextLook titleLook(bool isPending) {
    TextLook look{.role = TextRole::bodyLarge, .size = 16};
    if (isPending) look.color = &AppTheme::hint;
    return look;
}

TextLook messageLook(bool hasFailed) {
    return {.role = TextRole::bodySmall,
            .color = hasFailed ? ThemeColor(AppColors::errorText) : ThemeColor(&AppTheme::hint),
            .size = 12};
}

} // namespace

ProcessingRow::ProcessingRow(Scope &scope, QWidget *parent)
    : QWidget(parent),
      scope(scope),
      icon(new IconLabel(AppIcon::pending)),
      spinner(new Spinner(24)),
      title(new TextLabel),
      time(new TextLabel({}, {.role = TextRole::bodySmall, .color = AppColors::errorText, .weight = 700})),
      message(new TextLabel) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, Space::m, 0, Space::m);
    row->setSpacing(Space::l);
    row->addWidget(icon, 0, Qt::AlignTop);
    row->addWidget(spinner, 0, Qt::AlignTop);
    auto *column = new QVBoxLayout;
    column->setSpacing(Space::xs);
    auto *line = new QHBoxLayout;
    line->setSpacing(Space::s);
    line->addWidget(title);
    line->addWidget(time);
    line->addStretch(1);
    column->addLayout(line);
    column->addWidget(message);
    row->addLayout(column, 1);
}

void ProcessingRow::setStep(const ProcessingStep &given) {
    step = given;
    const StatusLook look = lookOf(step.status);
    const bool isGoingOn = step.status == ProcessingStatus::InProgress;
    icon->setIcon(look.icon);
    icon->setColor(look.color);
    icon->setVisible(!isGoingOn);
    spinner->setVisible(isGoingOn);
    title->setText(step.title);
    title->setLook(titleLook(step.status == ProcessingStatus::Pending));
    message->setText(step.message.isEmpty() ? " " : step.message); // nothing below moves when there is one
    message->setLook(messageLook(step.status == ProcessingStatus::Error));
    setAccessibleName(step.title + ": " + look.name);
    setAccessibleDescription(step.message);
    showTime();
    if (isGoingOn && !isCounting) (void)countSeconds();
}

void ProcessingRow::showTime() {
    const QString elapsed = elapsedTime(step, scope.read(clockProvider)->instant());
    time->setText(elapsed.isEmpty() ? elapsed : "(" + elapsed + ")");
    time->setVisible(!elapsed.isEmpty());
}

Task<> ProcessingRow::countSeconds() {
    isCounting = true;
    while (step.startTime && !step.endTime) {
        co_await scope.read(clockProvider)->delay(std::chrono::seconds(1));
        showTime();
    }
    isCounting = false;
}
