#pragma once
// Lets a field take a number as people write it. What is pasted with it goes: blanks, "$", "%".
#include "core/utils/typed_number.h"

#include <QValidator>

class NumberValidator : public QValidator {
public:
    static constexpr int anyCount = std::numeric_limits<int>::max();
    NumberValidator(NumberKind kind, QObject *parent, int mostDecimals = anyCount);
    State validate(QString &text, int &cursor) const override;

private:
    const NumberKind kind;
    const int mostDecimals;
};
