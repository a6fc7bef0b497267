#pragma once
#include <QString>

#include <optional>

std::optional<double> numberIn(const QString &text);

// What a field shows of a number. As long as what is typed in it reads the same it stays, as "12." and "0.10" do.
QString shownNumber(std::optional<double> number, const QString &typed);
