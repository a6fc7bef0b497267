#include "features/tours/presentation/work_strip.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/toasts.h"

#include <QBoxLayout>
#include <QProgressBar>

WorkStrip::WorkStrip(Scope &scope, const NotifierFamily<LongWork>::Member &work, QWidget *parent)
    : QWidget(parent),
      text(new TextLabel({}, {.role = TextRole::bodySmall, .color = &AppTheme::hint, .maxLines = 1})),
      bar(new QProgressBar) {
    auto *cancel = new Button("Cancel", {.kind = ButtonKind::text});
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, 0, 0, 0);
    row->setSpacing(Space::m);
    auto *column = new QVBoxLayout;
    column->setSpacing(Space::xs);
    column->addWidget(text);
    column->addWidget(bar);
    row->addLayout(column, 1);
    row->addWidget(cancel);
    bar->setTextVisible(false);

    LongWork &runs = scope.notifier(work);
    connect(cancel, &Button::clicked, &runs, [&runs] { runs.stop(); });
    scope.watch(work, this, [this, &runs](const WorkProgress &progress) {
        show(progress);
        if (progress.message.isEmpty()) return;
        const ThemeColor background =
            progress.hasFailed ? ThemeColor(&AppTheme::error) : ThemeColor(&AppTheme::snackBar);
        if (const QString message = runs.takeMessage(); !message.isEmpty())
            showSnackBar({.text = message, .background = background, .context = this});
    });
}

void WorkStrip::show(const WorkProgress &progress) {
    setVisible(progress.isRunning);
    text->setText(progress.text);
    bar->setRange(0, progress.total); // without a total it only moves
    bar->setValue(progress.done);
}
