#pragma once
// Numbers as documents and screens write them, with a point as decimal mark. Halves round away from zero.
#include <QString>

QString fixedDecimals(double number, int decimals); // 12.50
QString upToTwoDecimals(double number);             // 12.5
QString money(double amount);                       // $1234.50
QString wholeMoney(double amount);                  // $1,235
