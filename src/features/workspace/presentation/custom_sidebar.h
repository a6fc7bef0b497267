#pragma once
// The navigator of the workspace, at its left edge: the user's tours with their search and filters, and the ways to the
// settings, the user guide and out.
#include "core/async/task.h"
#include "core/state/scope.h"
#include "core/theme/icons.h"

#include <QPointer>
#include <QVariantAnimation>
#include <QWidget>

class AnchoredPopup;
class IconButton;
class SidebarActionItem;
class TourListView;

class CustomSidebar : public QWidget {
public:
    enum class Form { Extended, Collapsed, Drawer }; // a drawer lies over the workspace of a narrow window
    // toggle: collapses or extends the sidebar, or closes the drawer.
    CustomSidebar(Scope &scope, std::function<void()> toggle, QWidget *parent = nullptr);
    ~CustomSidebar() override;

    void setForm(Form form);
    QSize sizeHint() const override { return {int(fold.currentValue().toDouble()), 600}; }

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    QWidget *makeHeader();
    QWidget *makeActions();
    QWidget *makeSearch();
    QWidget *makeNotice();
    QWidget *makeFooter();
    SidebarActionItem *makeEntry(AppIcon icon, const QString &label, std::function<void()> act,
                                 std::optional<ThemeColor> color = {});

    void leaveDrawer();
    void toggleFilters();
    void showFilterState(); // lit while the filters are open, or narrow the list
    Task<> createTour();
    Task<> logOut();

    double wantedWidth() const;
    void fit(); // to the width it should have now

    Scope &scope;
    const std::function<void()> toggle;
    Form form = Form::Extended;
    QVariantAnimation fold; // its width
    QWidget *const content;
    TourListView *const tours;
    IconButton *toggler, *round, *filterButton;
    QList<QWidget *> wideParts; // hidden while it is collapsed
    QList<SidebarActionItem *> entries;
    QPointer<AnchoredPopup> filters;
    std::optional<Task<>> creation; // the latest
};
