#pragma once
// Numbers as documents and screens write them, with a point as decimal mark. Halves round away from zero.
#include <QString>

QString fixedDecimals(double number, int decimals); // 12.50
QString upToTwoDecimals(double number);             // 12.5
QString shortestDecimal(double number);             // 12.0, 12.125
QString money(double amount);                       // $1234.50
QString wholeMoney(double amount);                  // $1,235
double inCents(double amount);                      // 1.01 for 1.005, which no double holds exactly
