#include "features/shared/widgets/app_button.h"

#include "core/theme/measures.h"

namespace {

ButtonLook lookOf(AppButtonVariant variant, std::optional<AppIcon> icon) {
    const bool primary = variant == AppButtonVariant::primary;
    return {.kind = primary ? ButtonKind::filled : ButtonKind::outlined,
            .icon = icon,
            .foreground = primary ? ThemeColor(QColor(Qt::white)) : ThemeColor(&AppTheme::text),
            .padding = QSize(Space::l, Space::l),
            .radius = primary ? Radius::medium : 999,
            .weight = 600,
            .minimumHeight = 48,
            .reactsToPointer = false};
}

} // namespace

AppButton::AppButton(const QString &label, AppButtonVariant variant, std::optional<AppIcon> icon, QWidget *parent)
    : Button(label, lookOf(variant, icon), parent) {}

#include "moc_app_button.cpp"
