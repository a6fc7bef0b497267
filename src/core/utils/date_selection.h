#pragma once
// What a click on a day makes of the days chosen before.
#include <QDate>
#include <QList>

enum class CalendarSelection { day, days, range };

// Ascending. A range is its first and last day, or one day while only one end is chosen.
QList<QDate> selectionAfterClick(CalendarSelection mode, QList<QDate> chosen, QDate day);

bool isSelected(CalendarSelection mode, const QList<QDate> &chosen, QDate day); // days within a range, too
