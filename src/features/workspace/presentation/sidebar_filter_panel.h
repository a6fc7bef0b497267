#pragma once
#include <QWidget>

#include <functional>

class Scope;

// The filters of the sidebar's list, in a panel below its button. A change takes effect at once.
class SidebarFilterPanel : public QWidget {
public:
    SidebarFilterPanel(Scope &scope, std::function<void()> close, QWidget *parent = nullptr);

protected:
    void keyPressEvent(QKeyEvent *event) override;
    bool focusNextPrevChild(bool next) override;

private:
    const std::function<void()> close;
};
