#include "features/workspace/presentation/narrow_bars.h"

#include "core/platform/package_info.h"
#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/divider.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/text_label.h"
#include "core/widgets/word_mark.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/workspace/presentation/guest_toggle_button.h"
#include "features/workspace/presentation/report_issue.h"
#include "features/workspace/presentation/sync_button.h"

#include <QBoxLayout>

namespace {

struct Bar {
    QWidget *widget = new QWidget;
    QHBoxLayout *row = new QHBoxLayout;
};

Bar makeBar() {
    const Bar bar;
    auto *column = new QVBoxLayout(bar.widget);
    column->addLayout(bar.row);
    column->addWidget(new Divider);
    bar.row->setContentsMargins(Space::s, Space::s, Space::s, Space::s);
    bar.row->setSpacing(Space::s);
    followWidth(bar.widget, [widget = bar.widget](bool wide) {
        if (!widget->isWindow()) widget->setVisible(!wide); // before it has its place it would open a window of its own
    });
    return bar;
}

} // namespace

QWidget *makeDashboardBar(Scope &scope, std::function<void()> openSidebar) {
    const Bar bar = makeBar();
    auto *menu = new IconButton(AppIcon::menu, "Open the list of tours");
    QObject::connect(menu, &Button::clicked, menu, openSidebar);
    bar.row->addWidget(menu);
    bar.row->addStretch();
    bar.row->addWidget(new WordMark);
    bar.row->addStretch();
    bar.row->addWidget(new GuestToggleButton(scope));
    return bar.widget;
}

QWidget *makeSettingsBar(Scope &scope) {
    const Bar bar = makeBar();
    auto *back = new IconButton(AppIcon::arrowBack, "Back");
    QObject::connect(back, &Button::clicked, back, [&scope] { goBack(scope); });
    bar.row->addWidget(back);
    bar.row->addWidget(new TextLabel("Settings", {.role = TextRole::titleLarge}), 1);
    bar.row->addWidget(new SyncButton(scope));
    bar.row->addWidget(new TextLabel("v" + scope.read(packageInfoProvider).version, {.role = TextRole::bodySmall}));
    auto *report = new IconButton(AppIcon::report, "Report Issue");
    QObject::connect(report, &Button::clicked, report,
                     [&scope, report] { (void)report->busyWhile(reportIssue(scope, report)); });
    bar.row->addWidget(report);
    return bar.widget;
}

QWidget *withBar(QWidget *bar, QWidget *page) {
    auto *both = new QWidget;
    auto *column = new QVBoxLayout(both);
    column->addWidget(bar);
    column->addWidget(page, 1);
    return both;
}
