#include "core/widgets/field_check.h"

#include "core/widgets/text_field.h"

void checkWhenLeft(TextField *field, std::function<QString(const QString &text)> problemWith) {
    QObject::connect(field, &TextField::editingFinished, field,
                     [field, problemWith] { field->setError(problemWith(field->text())); });
    QObject::connect(field, &TextField::textChanged, field, [field, problemWith](const QString &text) {
        if (problemWith(text).isEmpty()) field->setError({});
    });
}
