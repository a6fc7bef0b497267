#pragma once
// One thing (a tour, a note, its text ...) as each side knows it, and who has changed it since both had the same.
#include "features/tours/domain/same_content.h"

// Where a state of a tour comes from that the web service had, or may have had.
enum class Origin {
    Theirs, // read there
    Ours,   // sent from here and seen there
    Sent,   // sent from here; it may never have arrived
};

// What both sides had. That is one value, unless theirs doesn't say what it was built on: then it may have been any of
// these, oldest first, and possible_bases.h tells which of them count.
template<class T> struct Common {
    struct Known {
        T value;
        Origin origin = Origin::Theirs;
    };
    QList<Known> values;

    Common() = default;
    Common(T only) : values{{std::move(only)}} {}
    const T &latest() const { return values.last().value; }
    template<class Part> auto each(Part part) const {
        Common<std::decay_t<std::invoke_result_t<Part, const T &>>> parts;
        for (const auto &[value, origin] : values) parts.values.append({part(value), origin});
        return parts;
    }
};

template<class T> struct SidesOf {
    Common<T> common;
    T mine, theirs;

    template<class Part> auto each(Part part) const {
        return SidesOf<std::decay_t<std::invoke_result_t<Part, const T &>>>{common.each(part), part(mine),
                                                                            part(theirs)};
    }
};

struct Sides : SidesOf<Json> {
    Sides(SidesOf<Json> sides) : SidesOf(std::move(sides)) {}
    Sides(Common<Json> common, Json mine, Json theirs)
        : SidesOf{std::move(common), std::move(mine), std::move(theirs)} {}
    Sides at(const QString &key) const {
        return each([&key](const Json &side) { return side[key]; });
    }
};

bool changedByThem(const Sides &sides);
bool changedByMe(const Sides &sides);
bool mayBeChangedByMe(const Sides &sides); // as far as they know
Json joinAsOneValue(const Sides &sides);   // mine when both changed it
