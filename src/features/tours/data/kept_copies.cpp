#include "features/tours/data/kept_copies.h"

#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"

#include <QDir>

namespace {

const QStringList origins{"theirs", "ours", "sent", "coming"};
constexpr qsizetype most = 40; // whatever the computer's clock does

bool isCertain(KnownTour::Origin origin) { return origin == KnownTour::Theirs || origin == KnownTour::Ours; }

QList<KeptCopies::Copy> without(QList<KeptCopies::Copy> copies, const DateTime &replacedBefore) {
    qsizetype first = std::max<qsizetype>(0, copies.size() - most);
    for (qsizetype i = first; i < copies.size(); ++i)
        if (isCertain(copies[i].origin) && copies[i].time <= replacedBefore.milliseconds()) first = i;
    return copies.sliced(first);
}

} // namespace

QString KeptCopies::Copy::name() const { return QString::number(time) + "." + origins[origin] + ".json"; }

QList<KeptCopies::Copy> KeptCopies::list() const {
    QList<Copy> copies;
    for (const auto &name : QDir(folder).entryList({"*.json"}, QDir::Files)) {
        const QStringList parts = name.split('.');
        const auto origin = origins.indexOf(parts.value(1));
        if (parts.size() == 3 && origin >= 0) copies.append({parts[0].toLongLong(), KnownTour::Origin(origin)});
    }
    std::sort(copies.begin(), copies.end(), [](const Copy &a, const Copy &b) { return a.time < b.time; });
    return copies;
}

bool KeptCopies::isFromThere() const {
    return std::ranges::any_of(list(), [](const Copy &copy) { return copy.origin != KnownTour::Sent; });
}

QList<KnownTour> KeptCopies::read(const DateTime &moment) const {
    QList<KnownTour> tours;
    for (const auto &copy : without(list(), moment)) {
        const JsonObject tour = JsonFile::read(path(copy)).content.map();
        const bool isFirst = tours.isEmpty() && copy.origin == KnownTour::Coming; // there is nothing it would change
        if (!tour.isEmpty() && !isFirst) tours.append({tour, copy.origin});
    }
    return tours;
}

void KeptCopies::add(KnownTour::Origin origin, const JsonObject &tour, const DateTime &now) const {
    const auto copies = list();
    const qint64 next = copies.isEmpty() ? 0 : copies.last().time + 1;
    writeFileAtomically(path({std::max(next, now.milliseconds()), origin}), Json(tour).toUtf8());
}

void KeptCopies::confirm(const DateTime &now) const {
    const auto copies = list();
    if (copies.isEmpty() || isCertain(copies.last().origin)) return;
    const Copy &last = copies.last();
    const auto origin = last.origin == KnownTour::Sent ? KnownTour::Ours : KnownTour::Theirs;
    if (!QFile::rename(path(last), path({std::max(last.time, now.milliseconds()), origin})))
        throw FileError(path(last) + ": it can't be renamed");
}

void KeptCopies::takeBack() const {
    const auto copies = list();
    if (!copies.isEmpty() && copies.last().origin == KnownTour::Sent) QFile::remove(path(copies.last()));
}

void KeptCopies::forgetReplaced(const DateTime &moment) const {
    const auto all = list();
    for (const auto &copy : all.first(all.size() - without(all, moment).size())) QFile::remove(path(copy));
}

void KeptCopies::remove() const { QDir(folder).removeRecursively(); }
