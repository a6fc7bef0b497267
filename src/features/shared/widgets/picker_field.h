#pragma once
// A field whose text is picked, not typed: a click, Enter or the space bar asks for it.
//     auto *date = new PickerField({.label = "Date", .icon = AppIcon::calendar});
//     connect(date, &PickerField::pressed, this, [=, this] { (void)pickDate(date); });
#include "core/widgets/text_field.h"

class PickerField : public TextField {
    Q_OBJECT
public:
    explicit PickerField(TextFieldSpec spec, QWidget *parent = nullptr);
    void setReadOnly(bool on) override; // shows its text, and asks for nothing

Q_SIGNALS:
    void pressed();

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    bool isOpen = true; // to being asked
};
