#include "features/workspace/presentation/sidebar_action_item.h"

#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/widgets/tool_tip.h"

#include <QPainter>

class SidebarActionItem::Face : public QWidget {
public:
    Face(AppIcon icon, const QString &label, std::optional<ThemeColor> color) : icon(icon), label(label), color(color) {
        setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);
    }
    QSize sizeHint() const override { return {0, scaled(iconSide) + 2 * Space::m}; }

    bool isExtended = true, isSelected = false;

protected:
    void paintEvent(QPaintEvent *) override {
        const AppTheme &theme = AppTheme::current();
        QPainter painter(this);
        if (isSelected)
            paintBox(painter, rect(), {.fill = withOpacity(theme.primary, 30.0 / 255), .radius = Radius::medium});
        TextStyle style = textStyle(TextRole::titleMedium);
        style.color = isSelected ? theme.selectedTab : color ? QColor(*color) : withOpacity(theme.text, 0.7);
        const double side = scaled(iconSide);
        const double left = isExtended ? Space::m : (width() - side) / 2;
        paintIcon(painter, icon, {left, (height() - side) / 2, side, side}, style.color);
        if (!isExtended) return;
        const QRectF text = QRectF(rect()).adjusted(left + side + Space::l, 0, -Space::m, 0);
        paintText(painter, text, label, style, Qt::AlignLeft | Qt::AlignVCenter);
    }

private:
    static constexpr int iconSide = 22;
    const AppIcon icon;
    const QString label;
    const std::optional<ThemeColor> color;
};

SidebarActionItem::SidebarActionItem(AppIcon icon, const QString &label, std::optional<ThemeColor> color,
                                     QWidget *parent)
    : SidebarActionItem(new Face(icon, label, color), label, parent) {}

SidebarActionItem::SidebarActionItem(Face *face, const QString &label, QWidget *parent)
    : AppTapArea(face, {.borderRadius = Radius::medium}, parent), face(face) {
    setAccessibleName(label);
}

void SidebarActionItem::setExtended(bool isExtended) {
    face->isExtended = isExtended;
    setPlainToolTip(this, isExtended ? QString() : accessibleName());
    face->update();
}

void SidebarActionItem::setSelected(bool isSelected) {
    face->isSelected = isSelected;
    face->update();
}
