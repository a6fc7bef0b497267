#include "features/workspace/presentation/tour_tabs.h"

#include "core/theme/app_colors.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/providers/tour_rights_provider.h"

namespace {

constexpr TextStyle label{.size = 14, .weight = 700};

} // namespace

TourTabs::TourTabs(Scope &scope, const QString &tourId, QWidget *parent) : QTabBar(parent) {
    setDrawBase(false);
    setElideMode(Qt::ElideNone);
    setExpanding(false);
    setAttribute(Qt::WA_Hover);
    scope.watch(tourRightsProvider(tourId), this, [this, &scope](const TourRights &rights) {
        const QSignalBlocker building(this);
        while (count()) removeTab(0);
        for (const TourTab tab : rights.tabs) addTab(nameOf(tab));
        setCurrentIndex(scope.read(selectedTabIndexProvider));
    });
    scope.watch(selectedTabIndexProvider, this, [this](int index) { setCurrentIndex(index); });
    connect(this, &QTabBar::currentChanged, this,
            [&scope](int index) { scope.write(selectedTabIndexProvider, index); });
}

QSize TourTabs::tabSizeHint(int index) const {
    const double text = QFontMetricsF(label.font()).horizontalAdvance(tabText(index));
    return {int(std::ceil(text)) + 2 * Space::xl, scaled(20) + Space::l};
}

void TourTabs::paintEvent(QPaintEvent *) {
    const AppTheme &theme = AppTheme::current();
    QPainter painter(this);
    const int hovered = tabAt(mapFromGlobal(QCursor::pos()));
    for (int i = 0; i < count(); ++i) {
        const bool isChosen = i == currentIndex();
        TextStyle style = label;
        style.color = isChosen ? theme.selectedTab : i == hovered ? theme.text : theme.unselectedTab;
        if (isChosen)
            paintBox(painter, tabRect(i),
                     {.fill = AppColors::elevatedCardBackground(),
                      .border = hasFocus() ? theme.primary : AppColors::divider(),
                      .radius = Radius::medium});
        paintText(painter, tabRect(i), tabText(i), style);
    }
}
