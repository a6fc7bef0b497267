#include "features/tours/domain/sides.h"

#include "features/tours/domain/possible_bases.h"

bool changedByThem(const Sides &sides) {
    return std::ranges::none_of(possibleBases(sides.common),
                                [&](const Json &base) { return sameContent(base, sides.theirs); });
}

bool changedByMe(const Sides &sides) {
    return !sameContent(sides.mine, changedByThem(sides) ? sides.common.latest() : sides.theirs);
}

bool mayBeChangedByMe(const Sides &sides) {
    return std::ranges::any_of(possibleBases(sides.common),
                               [&](const Json &base) { return !sameContent(base, sides.mine); });
}

Json joinAsOneValue(const Sides &sides) { return changedByMe(sides) ? sides.mine : sides.theirs; }
