#include "features/shared/widgets/app_key_value_row.h"

#include "core/theme/measures.h"
#include "core/widgets/text_label.h"

#include <QBoxLayout>

AppKeyValueRow::AppKeyValueRow(const QString &label, const QString &value, KeyValueLook look, QWidget *parent)
    : QWidget(parent) {
    auto *row = new QHBoxLayout(this);
    row->setContentsMargins(0, Space::s, 0, Space::s);
    row->setSpacing(Space::s);
    auto *name = new TextLabel(label, {.color = look.labelColor, .weight = 500});
    name->setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Preferred); // the value gives way
    row->addWidget(name);
    if (look.valueView) {
        row->addStretch(1);
        row->addWidget(look.valueView);
        return;
    }
    const TextLook text{.role = TextRole::bodyLarge,
                        .color = look.valueColor,
                        .weight = 400,
                        .maxLines = 1,
                        .alignment = Qt::AlignRight | Qt::AlignVCenter};
    row->addWidget(new TextLabel(value, text), 1);
}

#include "moc_app_key_value_row.cpp"
