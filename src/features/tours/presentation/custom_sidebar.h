#pragma once
// The tours of the user, at the left edge of the workspace.
#include <QVariantAnimation>
#include <QWidget>

#include <functional>

class Scope;

class CustomSidebar : public QWidget {
public:
    enum class Form { Extended, Collapsed, Drawer }; // a drawer lies over the workspace of a narrow window
    // toggle: collapses or extends the sidebar, or closes the drawer.
    CustomSidebar(Scope &scope, std::function<void()> toggle, QWidget *parent = nullptr);

    void setForm(Form form);
    QSize sizeHint() const override { return {int(fold.currentValue().toDouble()), 600}; }

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    double wantedWidth() const;
    void fit(); // to the width it should have now

    Scope &scope;
    Form form = Form::Extended;
    QWidget *content;
    QVariantAnimation fold; // its width
};
