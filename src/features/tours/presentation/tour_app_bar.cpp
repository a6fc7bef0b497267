#include "features/tours/presentation/tour_app_bar.h"

#include "core/theme/measures.h"
#include "core/widgets/button.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/pill.h"
#include "features/tours/presentation/pages.h"
#include "features/tours/presentation/share_tour_dialog.h"
#include "features/tours/presentation/sync_button.h"
#include "features/tours/presentation/tour_tabs.h"
#include "features/tours/presentation/tour_title.h"
#include "features/tours/providers/tour_heading_provider.h"

#include <QBoxLayout>

namespace {

constexpr int wideHeight = 110, narrowHeight = 75;

struct Action {
    Button *wide;
    IconButton *narrow;

    Action(AppIcon icon, const QString &name)
        : wide(new Button(name, {.kind = ButtonKind::text, .icon = icon})), narrow(new IconButton(icon, name)) {}
    void addTo(QBoxLayout *row) const {
        row->addWidget(wide);
        row->addWidget(narrow);
    }
    void setWide(bool isWide) const {
        wide->setVisible(isWide);
        narrow->setVisible(!isWide);
    }
    template<class F> void onClick(QWidget *context, F act) const {
        for (Button *button : {wide, static_cast<Button *>(narrow)})
            QObject::connect(button, &Button::clicked, context, act);
    }
};

} // namespace

TourAppBar::TourAppBar(Scope &scope, const QString &tourId, std::function<void()> openSidebar, QWidget *parent)
    : QWidget(parent) {
    auto *bar = new QWidget;
    auto *row = new QHBoxLayout(bar);
    auto *menu = new IconButton(AppIcon::menu, "Open the list of tours");
    connect(menu, &Button::clicked, this, openSidebar);
    const Action view(AppIcon::visible, "View Tour"), share(AppIcon::share, "Share Tour");
    view.onClick(
        this, [this, &scope, tourId] { (void)openPage(this, AppPage::ViewTour, {.scope = scope, .tourId = tourId}); });
    share.onClick(this, [this, &scope, tourId] { (void)showShareTourDialog(this, scope, tourId); });
    auto *badge = new QWidget;
    auto *completed = new Pill("Completed", {.icon = AppIcon::checkCircle});
    (new QHBoxLayout(badge))->addWidget(completed);
    auto *tabs = new TourTabs(scope, tourId);

    row->addWidget(menu);
    row->addWidget(new TourTitle(scope, tourId), 1);
    view.addTo(row);
    share.addTo(row);
    row->addWidget(new SyncButton(scope, tourId));
    row->addWidget(badge);
    auto *column = new QVBoxLayout(this);
    column->addWidget(bar);
    auto *tabRow = new QHBoxLayout;
    tabRow->setContentsMargins(Space::xl, 0, Space::xl, 0);
    tabRow->addWidget(tabs);
    tabRow->addStretch();
    column->addLayout(tabRow);

    followWidth(this, [=](bool isWide) {
        bar->setMinimumHeight(isWide ? wideHeight : narrowHeight);
        row->setContentsMargins(isWide ? Space::xl : Space::xs, 0, isWide ? Space::l : Space::xs, 0);
        row->setSpacing(isWide ? Space::s : 0);
        column->setContentsMargins(0, 0, 0, isWide ? Space::xs : 0);
        menu->setVisible(!isWide);
        view.setWide(isWide);
        share.setWide(isWide);
        tabs->setVisible(isWide);
        badge->setVisible(isWide); // a narrow bar has it below the name
    });
    scope.watch(tourHeadingProvider, completed,
                [completed](const TourHeading &heading) { completed->setVisible(heading.isCompleted); });
}
