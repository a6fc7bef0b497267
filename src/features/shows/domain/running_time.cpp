#include "features/shows/domain/running_time.h"

#include "core/utils/typed_number.h"

#include <QRegularExpression>

using namespace std::chrono;

std::optional<seconds> durationIn(const QString &text) {
    static const QRegularExpression clock(R"(^(?:(\d{1,2}):)?(\d{1,3}):(\d{2})$)"),
        words(R"(^(?=\d)(?:(\d{1,3})(?!\d)\s*(?:m|min|mins|minutes?|['′])?\s*)?)"
              R"((?:(\d{1,3})\s*(?:s|sec|secs|seconds?|["″])?)?$)",
              QRegularExpression::CaseInsensitiveOption);
    const QString told = withLatinDigits(text.trimmed());
    if (const auto match = clock.match(told); match.hasMatch())
        return hours(match.captured(1).toInt()) + minutes(match.captured(2).toInt()) +
               seconds(match.captured(3).toInt());
    const auto match = words.match(told);
    if (!match.hasMatch()) return {};
    return minutes(match.captured(1).toInt()) + seconds(match.captured(2).toInt());
}

RunningTime runningTime(const QStringList &durations) {
    RunningTime sum;
    for (const QString &text : durations) {
        const auto duration = durationIn(text);
        sum.time += duration.value_or(seconds(0));
        if (!duration) ++sum.untimed;
    }
    return sum;
}

QString inWords(seconds time) {
    const auto rounded = round<minutes>(time);
    const auto whole = floor<hours>(rounded);
    if (whole.count() == 0) return QString("%1 min").arg(rounded.count());
    return QString("%1 h %2 min").arg(whole.count()).arg((rounded - whole).count(), 2, 10, QChar('0'));
}
