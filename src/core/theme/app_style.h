#pragma once
// Paints Qt's own controls in the application's look, light and dark. It asks the current theme while it paints.
// Layouts have no margins and no spacing of their own, except in dialogs that Qt builds itself.
#include <QFocusFrame>
#include <QPointer>
#include <QProxyStyle>

// A widget's property: the corners that its focus ring follows.
inline constexpr auto cornerRadiusProperty = "cornerRadius";
// Another: how far outside of it that ring lies. Where nothing can be painted around it, 0 lays the ring on its edge.
inline constexpr auto ringDistanceProperty = "ringDistance";
// Another: after how many milliseconds it shows its tooltip.
inline constexpr auto toolTipDelayProperty = "toolTipDelay";
// A scroll bar's property: it lies beside what it scrolls, not over its edge.
inline constexpr auto liesBesideProperty = "liesBeside";
// A menu's property: how high its entries are at least.
inline constexpr auto entryHeightProperty = "entryHeight";
// A menu shows it in red, with a dustbin.
void markAsDestructive(QAction *action);

class AppStyle : public QProxyStyle {
public:
    AppStyle();

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget) const override;
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget) const override;
    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                            const QWidget *widget) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &size,
                           const QWidget *widget) const override;
    QRect subElementRect(SubElement element, const QStyleOption *option, const QWidget *widget) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option, SubControl part,
                         const QWidget *widget) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option, const QWidget *widget) const override;
    int styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                  QStyleHintReturn *returned) const override;
    QIcon standardIcon(StandardPixmap icon, const QStyleOption *option, const QWidget *widget) const override;
    void polish(QWidget *widget) override;
    using QProxyStyle::polish;

private:
    void followFocus(QWidget *widget);
    void beginMenu();

    QPointer<QFocusFrame> ring; // around the button or check box that the keyboard has reached
};
