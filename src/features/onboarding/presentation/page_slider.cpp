#include "features/onboarding/presentation/page_slider.h"

#include "core/theme/motion.h"

#include <QEasingCurve>

PageSlider::PageSlider(QWidget *parent) : QWidget(parent) {
    slide.setEasingCurve(QEasingCurve::InOutQuad);
    connect(&slide, &QVariantAnimation::valueChanged, this, [this](const QVariant &to) { place(to.toDouble()); });
}

void PageSlider::add(QWidget *page) {
    page->setParent(this);
    pages << page;
    place(shown);
}

void PageSlider::slideTo(int page) {
    const double from = slide.state() == QVariantAnimation::Running ? slide.currentValue().toDouble() : shown;
    shown = page;
    slide.stop();
    slide.setStartValue(from);
    slide.setEndValue(double(page));
    slide.setDuration(isVisible() ? motion(300) : 0);
    slide.start();
}

void PageSlider::place(double position) {
    for (int i = 0; i < count(); ++i) {
        pages[i]->setGeometry(int(std::lround((i - position) * width())), 0, width(), height());
        pages[i]->setVisible(std::abs(i - position) < 1);
    }
}

void PageSlider::resizeEvent(QResizeEvent *event) {
    slide.stop();
    place(shown);
    QWidget::resizeEvent(event);
}
