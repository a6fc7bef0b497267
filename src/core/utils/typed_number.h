#pragma once
#include <QString>

#include <optional>

enum class NumberKind { Sum, Rate }; // "1,250" is more than a thousand, or a little more than one

// As people write them anywhere: "1250.50", "1250,50", "1,250.50" and "1.250,50" are the same sum.
std::optional<double> numberIn(const QString &text, NumberKind kind = NumberKind::Sum);
std::optional<QString> plainNumber(const QString &text, NumberKind kind); // "1250.50"; none for what is no number

// What a field shows of a number. As long as what is typed in it reads the same it stays, as "12." and "0.10" do.
QString shownNumber(std::optional<double> number, const QString &typed, NumberKind kind = NumberKind::Sum);
