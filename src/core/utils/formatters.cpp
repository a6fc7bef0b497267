#include "core/utils/formatters.h"

QString formatTourDateRange(const std::optional<DateTime> &start, const std::optional<DateTime> &end,
                            const DateFormat &format) {
    if (!start && !end) return "Date not set";
    if (!start) return "... to " + format(*end);
    const QString first = format(*start);
    if (!end) return first + " onwards";
    const QString last = format(*end);
    return first == last ? first : first + " - " + last;
}

QString counted(qsizetype number, const QString &one, const QString &many) {
    return QString::number(number) + ' ' + (number == 1 ? one : many.isEmpty() ? one + 's' : many);
}

QString abridged(const QStringList &names, qsizetype most) {
    if (names.size() <= most) return names.join(", ");
    return names.first(most).join(", ") + QString(" and %1 more").arg(names.size() - most);
}

QString inOneLine(const QStringList &names) {
    if (names.size() < 2) return names.join(QString());
    return names.first(names.size() - 1).join(", ") + " and " + names.last();
}

QString tourInitials(const QString &name) {
    const QString trimmed = name.trimmed();
    return trimmed.isEmpty() ? "TR" : trimmed.left(2).toUpper();
}
