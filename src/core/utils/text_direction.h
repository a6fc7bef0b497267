#pragma once
#include <QString>

// A name from outside, in a line with other words or numbers. One that is written from right to left would turn them
// round: "(2026) فيروز" in place of "فيروز (2026)".
QString inLine(const QString &name);
