#include "features/work/widgets/work_strip.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/tab_order.h"
#include "core/widgets/text_label.h"
#include "features/shared/widgets/toasts.h"

#include <QBoxLayout>
#include <QProgressBar>
#include <QTimer>

namespace {

QColor orange() { return AppTheme::current().isDark() ? 0xFFFFAB40 : 0xFFC2410C; }

TextLook textLook(const WorkStripLook &look) {
    if (look.fillsPlace) return {.role = TextRole::bodyLarge};
    return {.role = TextRole::bodySmall, .color = &AppTheme::hint, .maxLines = 1};
}

ButtonLook stopLook(const WorkStripLook &look) {
    if (!look.fillsPlace) return {.kind = ButtonKind::text};
    return {.kind = ButtonKind::outlined,
            .icon = AppIcon::close,
            .foreground = orange,
            .border = orange,
            .minimumHeight = ButtonHeight::main};
}

std::chrono::milliseconds timeToRead(const QString &message) {
    return std::max<std::chrono::milliseconds>(SnackBar().duration, std::chrono::milliseconds(60) * message.size());
}

} // namespace

WorkStrip::WorkStrip(Scope &scope, const NotifierFamily<LongWork>::Member &work, const WorkStripLook &look,
                     QWidget *parent)
    : QWidget(parent),
      text(new TextLabel({}, textLook(look))),
      bar(new QProgressBar),
      stop(new Button(look.stop, stopLook(look))) {
    auto *row = new QBoxLayout(look.fillsPlace ? QBoxLayout::TopToBottom : QBoxLayout::LeftToRight, this);
    row->setSpacing(look.fillsPlace ? Space::l : Space::m);
    auto *column = new QVBoxLayout;
    column->setSpacing(look.fillsPlace ? Space::m : Space::xs);
    column->addWidget(text);
    column->addWidget(bar);
    row->addLayout(column, 1);
    row->addWidget(stop);
    bar->setTextVisible(false);
    setFocusProxy(stop);

    LongWork &runs = scope.notifier(work);
    connect(stop, &Button::clicked, &runs, [&runs] { runs.stop(); });
    const auto tell = [this, &runs](bool hasFailed) {
        const ThemeColor background = hasFailed ? ThemeColor(&AppTheme::error) : ThemeColor(&AppTheme::snackBar);
        if (const QString message = runs.takeMessage(); !message.isEmpty())
            showSnackBar({.text = message, .background = background, .duration = timeToRead(message), .context = this});
    };
    scope.watch(work, this, [this, tell](const WorkProgress &progress) {
        show(progress);
        if (progress.message.isEmpty()) return;
        if (window()->isVisible()) return tell(progress.hasFailed);
        // It ended while another tour was shown: the page with this strip is only being made.
        QTimer::singleShot(0, this, [tell, hasFailed = progress.hasFailed] { tell(hasFailed); });
    });
}

void WorkStrip::takeFocus() { setTabOrder(restFocus(stop, this), stop); }

void WorkStrip::show(const WorkProgress &progress) {
    if (parentWidget() || !progress.isRunning) setVisible(progress.isRunning); // else it would be a window
    text->setText(progress.text);
    bar->setRange(0, progress.total); // without a total it only moves
    bar->setValue(progress.done);
}
