#pragma once
// Sums of money and rates as people type and paste them: "1250,50", "1.250,50", "CHF 1'250.50", "1250,-", "١٢٥٠".
#include <QString>

#include <optional>

enum class NumberKind { Sum, Rate, Count }; // "1,250" is more than a thousand, a little more than one, or can't be read

struct TypedNumber {
    std::optional<double> number; // none of an empty text
    QString text;                 // "1250.50", as it was read
    QString problem;              // what to tell of a text that is no number, or may be two
};
TypedNumber readNumber(const QString &typed, NumberKind kind);
std::optional<double> numberIn(const QString &typed, NumberKind kind = NumberKind::Sum);
bool isBelowZero(const QString &typed); // none of these is ever a sum or a rate

QString withLatinDigits(QString text); // in place of those of all other scripts
