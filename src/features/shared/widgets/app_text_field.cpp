#include "features/shared/widgets/app_text_field.h"

#include "core/widgets/text_label.h"

#include <QBoxLayout>

AppTextField::AppTextField(const QString &label, const QString &text, QWidget *parent)
    : QWidget(parent), input(new TextField({.text = text, .padding = {Space::l, Space::l}, .radius = Radius::medium})) {
    auto *column = new QVBoxLayout(this);
    column->setSpacing(Space::s);
    if (!label.isEmpty()) column->addWidget(new TextLabel(label, {.role = TextRole::titleSmall, .weight = 600}));
    column->addWidget(input);
    input->lineEdit()->setAccessibleName(label);
    setFocusProxy(input);
}

#include "moc_app_text_field.cpp"
