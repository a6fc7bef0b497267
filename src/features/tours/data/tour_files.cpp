#include "features/tours/data/tour_files.h"

#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"

#include <QDir>
#include <QFileInfo>
#include <QThread>

namespace {

bool mayReplace(const QString &listFile) {
    const JsonFile old = JsonFile::read(listFile);
    return old.state == JsonFile::Missing || old.state == JsonFile::Blank || old.content.isList();
}

} // namespace

QString TourFiles::id() const { return QFileInfo(folder).fileName(); }
bool TourFiles::isTour() const { return QFileInfo::exists(path("tour.json")); }

// A damaged file leaves the list as tour.json has it. False when that is empty too.
template<class T> bool TourFiles::readList(Records<T> &list, const char *file, const char *what) const {
    const JsonFile stored = JsonFile::read(path(file));
    if (stored.state == JsonFile::Missing) return true;
    if (stored.state == JsonFile::Blank) {
        list = {};
        return true;
    }
    if (stored.state == JsonFile::Damaged || !stored.content.isList()) {
        debugPrint(QStringLiteral("Error reading %1: %2").arg(file, stored.problem));
        return !list.isEmpty();
    }
    list = Records<T>::read(stored.content.list(), what);
    return true;
}

TourFiles::Found TourFiles::read() const {
    const JsonFile stored = JsonFile::read(path("tour.json"));
    if (stored.state == JsonFile::Missing || stored.state == JsonFile::Blank) return {};
    try {
        if (!stored.content.isMap()) throw ReadError(stored.problem.isEmpty() ? "it holds no tour" : stored.problem);
        JsonObject map = stored.content.map();
        map.set("id", id());
        Tour tour = Tour::fromMap(map);
        QList<LostList> lost;
        if (!readList(tour.tourPlans, "tourPlans.json", "tour plan")) lost << LostList{"tourPlan", "tourPlans.json"};
        if (!readList(tour.documents, "documents.json", "document")) lost << LostList{"documents", "documents.json"};
        if (!readList(tour.invoices, "invoices.json", "invoice")) lost << LostList{"invoices", "invoices.json"};
        return {shared(std::move(tour)), lost};
    } catch (const ReadError &error) {
        debugPrint(QStringLiteral("[REPO] Error reading local tour %1: %2").arg(id(), QString::fromUtf8(error.what())));
        return {};
    }
}

template<class T> void TourFiles::writeList(const Records<T> &before, const Records<T> &now, const char *file) const {
    if (now == before) return;
    if (!mayReplace(path(file)) && !::setAside(path(file)))
        throw FileError(path(file) + ": it is damaged and can't be set aside");
    writeFileAtomically(path(file), Json(now.write()).toUtf8());
}

void TourFiles::write(const Tour &before, const Tour &now) const {
    writeList(before.tourPlans, now.tourPlans, "tourPlans.json");
    writeList(before.documents, now.documents, "documents.json");
    writeList(before.invoices, now.invoices, "invoices.json");
    writeFileAtomically(path("tour.json"), Json(now.toMap()).toUtf8());
}

void TourFiles::setAside(const QList<LostList> &lost) const {
    for (const auto &list : lost)
        if (!mayReplace(path(list.file))) ::setAside(path(list.file));
}

bool TourFiles::remove() const {
    if (!QFileInfo::exists(folder)) return true;
    for (int attempt = 0; attempt < 2; ++attempt) {
        QFile::remove(path("tour.json"));
        if (QDir(folder).removeRecursively()) return true;
        QThread::msleep(attempt == 0 ? 500 : 0); // a virus scanner or a viewer may let go of it
    }
    if (!isTour()) return true;
    QFile emptied(path("tour.json"));
    return emptied.open(QIODevice::WriteOnly | QIODevice::Truncate);
}
