#pragma once
// A field for a sum of money or a rate. Nobody loses a key there: what is typed or pasted stays. When the user has left
// the field, it shows how it was read, or tells that it can't be.
//
//     auto *fee = new NumberField(NumberKind::Sum, {.label = "Fee"});
//     connect(fee, &TextField::textEdited, this, [=, this] { store(fee->number()); });
#include "core/utils/typed_number.h"
#include "core/widgets/text_field.h"

class NumberField : public TextField {
public:
    using Problem = QString (*)(std::optional<double> number);
    NumberField(NumberKind kind, const TextFieldSpec &spec, Problem problemWith = nullptr); // beside what can't be read

    std::optional<double> number() const;
    void show(const QString &number); // what is typed stays as long as it reads the same, as "12." and "0.10" do
    bool check();                     // as on leaving; when something is wrong, the user goes on here

private:
    QString problem() const;
    void leave();

    const NumberKind kind;
    const Problem problemWith;
};
