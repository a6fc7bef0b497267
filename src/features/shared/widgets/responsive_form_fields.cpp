#include "features/shared/widgets/responsive_form_fields.h"

#include "core/widgets/tile_layout.h"

ResponsiveFormFields::ResponsiveFormFields(const QList<QWidget *> &fields, FormFieldsLayout wanted, QWidget *parent)
    : QWidget(parent) {
    auto *tiles = new TileLayout(this, {.minimumWidth = wanted.minFieldWidth,
                                        .maximumColumns = wanted.maxColumns,
                                        .spacing = wanted.spacing,
                                        .runSpacing = wanted.runSpacing,
                                        .equalHeights = false});
    for (QWidget *field : fields) tiles->addWidget(field);
}

#include "moc_responsive_form_fields.cpp"
