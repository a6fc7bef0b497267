#pragma once
#include <QString>

struct TourKey {
    QString userId, tourId;
    QString text() const { return userId + "|" + tourId; }
    bool operator==(const TourKey &) const = default;
};
inline size_t qHash(const TourKey &key, size_t seed = 0) { return qHashMulti(seed, key.userId, key.tourId); }
