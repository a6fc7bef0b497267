#include "core/utils/text_direction.h"

#include <algorithm>

QString inLine(const QString &name) {
    const bool turnsRound = std::ranges::any_of(
        name, [](QChar letter) { return letter.direction() == QChar::DirR || letter.direction() == QChar::DirAL; });
    constexpr QChar begin(0x2068), end(0x2069); // an isolate: it has a direction of its own, and the line another
    return turnsRound ? begin + name + end : name;
}
