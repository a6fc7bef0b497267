#pragma once
// Lifts a view or lets it grow a little while the pointer is over it, and presses it down while it is held. It belongs to
// the view.
//     new InteractiveHoverBuilder(card, [=](bool hovered, bool) { card->setLook(hovered ? raised : flat); });
#include <QEasingCurve>
#include <QWidget>

#include <functional>

struct HoverMove {
    double lift = -2; // pixels, upwards when negative
    double hoveredScale = 1;
    double pressedScale = 0.985;
    int duration = 160; // ms
    QEasingCurve::Type easing = QEasingCurve::OutCubic;
};

class InteractiveHoverBuilder : public QObject {
    Q_OBJECT
public:
    using React = std::function<void(bool hovered, bool pressed)>; // changes the view to match, beside its movement
    explicit InteractiveHoverBuilder(QWidget *view, React react = {}, HoverMove move = {});

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void set(bool nowHovered, bool nowPressed);

    React react;
    HoverMove move;
    class MovedView *const effect;
    bool hovered = false, pressed = false;
};
