#include "features/shows/presentation/show_preparation_tabs_page.h"

#include "core/theme/measures.h"
#include "core/widgets/column.h"
#include "core/widgets/follow_width.h"
#include "core/widgets/scroll_row.h"
#include "features/shared/widgets/workspace_navigation.h"
#include "features/shows/presentation/advance_page.h"
#include "features/shows/presentation/sheet_pages.h"
#include "features/shows/presentation/stage_plot_page.h"

namespace {

using Make = QWidget *(*)(Scope &scope, const ShowDayData &show, const OnBack &onBack);
template<class Page> QWidget *make(Scope &scope, const ShowDayData &show, const OnBack &onBack) {
    return new Page(scope, show, onBack);
}

struct Sheet {
    WorkspaceDestination tab;
    Make make;
};
const QList<Sheet> &allSheets() {
    static const QList<Sheet> sheets{{{"Advance", AppIcon::eventDone}, &make<AdvancePage>},
                                     {{"Guests", AppIcon::guest}, &make<GuestListPage>},
                                     {{"Crew", AppIcon::crew}, &make<CrewSheetPage>},
                                     {{"Press", AppIcon::press}, &make<PressAccreditationPage>},
                                     {{"Merch", AppIcon::shirt}, &make<MerchSheetPage>},
                                     {{"Riders", AppIcon::tasks}, &make<RiderPage>},
                                     {{"Setlist", AppIcon::musicList}, &make<SetlistPage>},
                                     {{"Stage", AppIcon::stagePlot}, &make<StagePlotPage>}};
    return sheets;
}

QList<WorkspaceDestination> tabs() {
    QList<WorkspaceDestination> tabs;
    for (const Sheet &sheet : allSheets()) tabs << sheet.tab;
    return tabs;
}

} // namespace

ShowPreparationTabsPage::ShowPreparationTabsPage(Scope &scope, ShowDayData opened, std::function<void()> back)
    : scope(scope),
      show(std::move(opened)),
      onBack(std::move(back)),
      navigation(new WorkspaceNavigation(tabs())),
      top(new ScrollRow(onBack ? &AppTheme::scaffoldBackground : &AppTheme::surface)),
      sheets(allSheets().size()) {
    top->addView(navigation);
    followWidth(navigation, [this](bool) { // in a narrow window it scrolls
        navigation->setCompact(false);
        navigation->setMinimumWidth(navigation->sizeHint().width());
    });
    auto *column = columnIn(this);
    auto *inTop = new QHBoxLayout;
    const int side = onBack ? Space::page : Space::s; // a page of its own has a frame
    inTop->setContentsMargins(side, Space::l, side, 0);
    inTop->addWidget(top);
    column->addLayout(inTop);
    connect(navigation, &WorkspaceNavigation::selected, this, &ShowPreparationTabsPage::showSheet);
    showSheet(0);
}

void ShowPreparationTabsPage::revealTab() {
    for (QWidget *tab : navigation->findChildren<QAbstractButton *>())
        if (static_cast<QAbstractButton *>(tab)->isChecked()) top->ensureWidgetVisible(tab, Space::xxl, 0);
}

void ShowPreparationTabsPage::resizeEvent(QResizeEvent *event) {
    QWidget::resizeEvent(event);
    QMetaObject::invokeMethod(this, [this] { revealTab(); }, Qt::QueuedConnection); // once the tabs lie in their places
}

void ShowPreparationTabsPage::showSheet(int place) {
    navigation->setSelected(place);
    revealTab();
    if (!sheets[place]) {
        sheets[place] = allSheets()[place].make(scope, show, onBack);
        static_cast<QVBoxLayout *>(layout())->addWidget(sheets[place], 1);
    }
    for (QWidget *sheet : std::as_const(sheets))
        if (sheet) sheet->setVisible(sheet == sheets[place]);
}
