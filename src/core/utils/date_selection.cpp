#include "core/utils/date_selection.h"

#include <algorithm>

QList<QDate> selectionAfterClick(CalendarSelection mode, QList<QDate> chosen, QDate day) {
    if (mode == CalendarSelection::day) return {day};
    if (mode == CalendarSelection::range && chosen.size() != 1) return {day};
    if (mode == CalendarSelection::range || !chosen.removeOne(day)) chosen << day;
    std::ranges::sort(chosen);
    return chosen;
}

bool isSelected(CalendarSelection mode, const QList<QDate> &chosen, QDate day) {
    if (mode == CalendarSelection::range && chosen.size() == 2) return chosen.first() <= day && day <= chosen.last();
    return chosen.contains(day);
}
