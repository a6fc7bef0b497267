#pragma once
#include "core/theme/app_theme.h"

#include <QWidget>

#include <optional>

struct KeyValueLook {
    std::optional<ThemeColor> labelColor;
    std::optional<ThemeColor> valueColor;
    QWidget *valueView = nullptr; // in place of the value's text
};

// A label at the left and its value at the right end.
class AppKeyValueRow : public QWidget {
    Q_OBJECT
public:
    AppKeyValueRow(const QString &label, const QString &value, KeyValueLook look = {}, QWidget *parent = nullptr);
};
