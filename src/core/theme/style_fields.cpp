#include "core/theme/measures.h"
#include "core/theme/paint.h"
#include "core/theme/style_parts.h"

void paintField(const QStyleOption &option, QPainter &painter) {
    const AppTheme &theme = AppTheme::current();
    const bool enabled = option.state & QStyle::State_Enabled, focused = option.state & QStyle::State_HasFocus;
    const bool hovered = option.state & QStyle::State_MouseOver && enabled;
    paintBox(painter, option.rect,
             {.fill = enabled ? theme.inputFill : withOpacity(theme.inputFill, 0.5),
              .border = focused   ? theme.primary
                        : hovered ? blend(theme.divider, withOpacity(theme.hint, 0.5))
                                  : theme.divider,
              .radius = Radius::control,
              .borderWidth = focused ? 1.5 : 1});
}

void paintCombo(const QStyleOptionComboBox &option, QPainter &painter) {
    QStyleOption field = option;
    if (option.state & QStyle::State_On) field.state |= QStyle::State_HasFocus; // its list is open
    if (option.frame) paintField(field, painter);
    const double side = 20;
    const QRectF arrow(option.rect.right() - Space::m - side, option.rect.center().y() + 0.5 - side / 2, side, side);
    paintChevron(painter, arrow, option.state & QStyle::State_On ? Qt::UpArrow : Qt::DownArrow,
                 AppTheme::getMutedColor());
}

void paintSpinBox(const QStyleOptionSpinBox &option, QPainter &painter, const QRect &up, const QRect &down) {
    if (option.frame) paintField(option, painter);
    if (option.buttonSymbols == QAbstractSpinBox::NoButtons) return;
    const auto paintStep = [&](const QRect &box, QStyle::SubControl part, QAbstractSpinBox::StepEnabledFlag allowed,
                               Qt::ArrowType arrow) {
        const AppTheme &theme = AppTheme::current();
        const bool possible = option.stepEnabled & allowed && option.state & QStyle::State_Enabled;
        const bool hovered = option.activeSubControls & part && option.state & QStyle::State_MouseOver;
        const double side = 14;
        paintChevron(painter, {box.center().x() + 0.5 - side / 2, box.center().y() + 0.5 - side / 2, side, side}, arrow,
                     !possible ? theme.disabled
                     : hovered ? theme.text
                               : theme.hint);
    };
    paintStep(up, QStyle::SC_SpinBoxUp, QAbstractSpinBox::StepUpEnabled, Qt::UpArrow);
    paintStep(down, QStyle::SC_SpinBoxDown, QAbstractSpinBox::StepDownEnabled, Qt::DownArrow);
}
