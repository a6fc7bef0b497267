#include "core/utils/date_selection.h"

#include <algorithm>

QList<QDate> selectionAfterClick(DateSelectionMode mode, QList<QDate> chosen, QDate day) {
    if (mode == DateSelectionMode::day) return {day};
    if (mode == DateSelectionMode::range && chosen.size() != 1) return {day};
    if (mode == DateSelectionMode::range || !chosen.removeOne(day)) chosen << day;
    std::ranges::sort(chosen);
    return chosen;
}

bool isSelected(DateSelectionMode mode, const QList<QDate> &chosen, QDate day) {
    if (mode == DateSelectionMode::range && chosen.size() == 2) return chosen.first() <= day && day <= chosen.last();
    return chosen.contains(day);
}
