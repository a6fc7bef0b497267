#pragma once
#include <QList>

#include <algorithm>
#include <vector>

// Sorts and leaves equal elements in their order. (std::stable_sort of libstdc++ 12 doesn't compile without warnings.)
template<class T, class Less> void stableSort(QList<T> &list, Less less) {
    struct Placed {
        T value;
        qsizetype place;
    };
    std::vector<Placed> placed;
    placed.reserve(size_t(list.size()));
    for (auto &value : list) placed.push_back({std::move(value), qsizetype(placed.size())});
    std::sort(placed.begin(), placed.end(), [&less](const Placed &a, const Placed &b) {
        if (less(a.value, b.value)) return true;
        return !less(b.value, a.value) && a.place < b.place;
    });
    for (size_t i = 0; i < placed.size(); ++i) list[qsizetype(i)] = std::move(placed[i].value);
}
