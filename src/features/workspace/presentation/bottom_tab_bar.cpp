#include "features/workspace/presentation/bottom_tab_bar.h"

#include "core/providers/connectivity_notifier.h"
#include "core/theme/app_colors.h"
#include "core/theme/app_style.h"
#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "features/navigation/providers/navigation_providers.h"
#include "features/tours/providers/tour_rights_provider.h"
#include "features/workspace/presentation/tab_icons.h"

#include <QAbstractButton>
#include <QBoxLayout>

class BottomTab : public QAbstractButton {
public:
    explicit BottomTab(TourTab tab) : symbol(iconOf(tab)) {
        setText(nameOf(tab));
        setCheckable(true);
        setCursor(Qt::PointingHandCursor);
        setProperty(cornerRadiusProperty, Radius::medium);
    }
    QSize sizeHint() const override { return {scaled(72), BottomTabBar::heightOfTabs()}; }

protected:
    void paintEvent(QPaintEvent *) override {
        const AppTheme &theme = AppTheme::current();
        TextStyle label = textStyle(TextRole::labelMedium);
        label.weight = isChecked() ? 700 : 500;
        label.color = !isEnabled() ? theme.disabled : isChecked() ? theme.selectedTab : theme.unselectedTab;
        QPainter painter(this);
        const double icon = scaled(24), gap = scaled(4), line = scaled(14);
        const QRectF box(0, (height() - icon - gap - line) / 2, width(), icon);
        if (isChecked()) {
            const QRectF mark(box.center().x() - scaled(28), box.top() - 2, scaled(56), icon + 4);
            paintBox(painter, mark, {.fill = withOpacity(theme.primary, 0.16), .radius = mark.height() / 2});
        }
        paintIcon(painter, symbol, box, label.color);
        paintText(painter, {0, box.bottom() + gap, double(width()), line}, text(), label);
    }

private:
    const AppIcon symbol;
};

BottomTabBar::BottomTabBar(Scope &scope, const QString &tourId, QWidget *parent) : QWidget(parent), scope(scope) {
    (new QHBoxLayout(this))->setContentsMargins(Space::s, 1 + Space::xs, Space::s, Space::xs);
    scope.watch(tourRightsProvider(tourId), this, [this](const TourRights &rights) { setTabs(rights.tabs); });
    scope.watch(selectedTabIndexProvider, this, [this](int) { refresh(); });
    scope.watch(isOfflineProvider, this, [this](bool) { refresh(); });
}

void BottomTabBar::setTabs(const ShownTabs &tabs) {
    qDeleteAll(buttons);
    buttons.clear();
    for (const TourTab tab : tabs) {
        auto *button = new BottomTab(tab);
        connect(button, &BottomTab::clicked, this, [this, index = int(buttons.size())] {
            scope.write(selectedTabIndexProvider, index);
            refresh();
        });
        buttons << button;
        layout()->addWidget(button);
    }
    refresh();
}

int BottomTabBar::heightOfTabs() { return scaled(56); }

void BottomTabBar::refresh() {
    const int selected = scope.read(selectedTabIndexProvider);
    const bool isOffline = scope.read(isOfflineProvider);
    for (int i = 0; i < buttons.size(); ++i) {
        buttons[i]->setChecked(i == selected);
        buttons[i]->setEnabled(mayChooseTab(i, selected, isOffline));
    }
}

void BottomTabBar::paintEvent(QPaintEvent *) {
    QPainter painter(this);
    painter.fillRect(rect(), AppTheme::current().surface);
    painter.fillRect(QRect(0, 0, width(), 1), AppColors::divider());
}
