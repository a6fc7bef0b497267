#pragma once
#include "core/widgets/text_field.h"

// A text field with its label above.
class AppTextField : public QWidget {
    Q_OBJECT
public:
    explicit AppTextField(const QString &label, const QString &text = {}, QWidget *parent = nullptr);
    TextField *field() const { return input; }

private:
    TextField *input;
};
