#pragma once
#include "core/widgets/button.h"

enum class AppButtonVariant { primary, outline };

// The large button at the end of a form.
class AppButton : public Button {
    Q_OBJECT
public:
    explicit AppButton(const QString &label, AppButtonVariant variant = AppButtonVariant::primary,
                       std::optional<AppIcon> icon = {}, QWidget *parent = nullptr);
};
