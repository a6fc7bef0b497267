#pragma once
// Made-up data that looks picked by chance and is the same each time.
#include <QStringList>

namespace local_service {

class Variety {
public:
    explicit Variety(quint32 a, quint32 b = 0) : seed(mixed(a * 2654435761u + mixed(b + 1))) {}
    int between(int least, int most, quint32 what) const {
        return least + int(mixed(seed + what * 40503u) % quint32(most - least + 1));
    }
    template<class List> const auto &of(const List &list, quint32 what) const {
        return list[between(0, int(list.size()) - 1, what)];
    }
    QString of(std::initializer_list<QString> list, quint32 what) const {
        return list.begin()[between(0, int(list.size()) - 1, what)];
    }

private:
    static quint32 mixed(quint32 x) {
        x = (x ^ (x >> 16)) * 0x7feb352du;
        x = (x ^ (x >> 15)) * 0x846ca68bu;
        return x ^ (x >> 16);
    }
    quint32 seed;
};

const QStringList &knownActs(); // artists whose gigs the venue data knows

} // namespace local_service
