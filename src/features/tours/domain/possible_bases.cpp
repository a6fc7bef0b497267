#include "features/tours/domain/possible_bases.h"

namespace {

// A change that arrived a third time is known there: whoever then puts back what was before it means it.
constexpr int arrivalsUntilKnown = 3;

int arrivalsOfLatest(const Common<Json> &common) {
    int arrivals = 0;
    bool isCounted = false;
    for (const auto &[value, origin] : common.values) {
        const bool isThere = sameContent(value, common.latest());
        if (isThere && !isCounted && origin == Origin::Ours) ++arrivals;
        isCounted = isThere && (isCounted || origin == Origin::Ours);
    }
    return arrivals;
}

qsizetype placeOfLastChange(const Common<Json> &common) { // 0 when there was none
    qsizetype place = common.values.size() - 1;
    while (place > 0 && sameContent(common.values[place].value, common.values[place - 1].value)) --place;
    return place;
}

} // namespace

QList<Json> possibleBases(const Common<Json> &common) {
    QList<Json> bases{common.latest()};
    const qsizetype change = placeOfLastChange(common);
    const auto isFromThem = [](const auto &known) { return known.origin == Origin::Theirs; };
    const bool haveOthersPassedItOn = std::any_of(common.values.begin() + change, common.values.end(), isFromThem);
    if (change == 0 || haveOthersPassedItOn || arrivalsOfLatest(common) >= arrivalsUntilKnown) return bases;
    for (const auto &before : common.values.first(change)) bases << before.value;
    return bases;
}
