#pragma once
#include "core/theme/icons.h"
#include "features/shared/widgets/app_tap_area.h"

// An entry at the foot of the sidebar. While that is collapsed it shows its icon alone.
class SidebarActionItem : public AppTapArea {
public:
    SidebarActionItem(AppIcon icon, const QString &label, std::optional<ThemeColor> color = {},
                      QWidget *parent = nullptr);
    void setExtended(bool isExtended);
    void setSelected(bool isSelected);

private:
    class Face;
    SidebarActionItem(Face *face, const QString &label, QWidget *parent);
    Face *const face;
};
