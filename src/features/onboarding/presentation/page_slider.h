#pragma once
// Pages side by side, of which one is shown. The next one slides in.
#include <QVariantAnimation>
#include <QWidget>

class PageSlider : public QWidget {
public:
    explicit PageSlider(QWidget *parent = nullptr);
    void add(QWidget *page);
    int count() const { return int(pages.size()); }
    int current() const { return shown; }
    void slideTo(int page);

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    void place(double position); // 1.5: half of the second and half of the third page

    QList<QWidget *> pages;
    int shown = 0;
    QVariantAnimation slide;
};
