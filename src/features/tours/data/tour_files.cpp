#include "features/tours/data/tour_files.h"

#include "core/log/debug_print.h"
#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/platform/make_own_folder.h"
#include "core/platform/remove_folder.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/saved_document.h"

#include <QCryptographicHash>
#include <QDir>
#include <QFileInfo>
#include <QThread>

namespace {

// In tour.json: of each list file what it holds and what it held before. Anything else comes from another program.
const QString marksKey = "listFiles";

QString markOf(const Json &list) {
    return QString::fromLatin1(QCryptographicHash::hash(list.toUtf8(), QCryptographicHash::Sha1).toHex());
}

// Blanks and tabs behind a list say that Velquarin has written it. Who changes it by hand leaves them as they are, and they
// no longer fit.
QByteArray sealed(QByteArray list) {
    for (const char part : QCryptographicHash::hash(list, QCryptographicHash::Sha1).first(4))
        for (int bit = 0; bit < 8; ++bit) list += part >> bit & 1 ? '\t' : ' ';
    return list;
}

bool isSealed(const QString &path) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return false;
    const QByteArray text = file.readAll();
    return text == sealed(text.trimmed());
}

} // namespace

const std::array<TourFiles::ListFile, 3> TourFiles::listFiles{{
    {"tourPlan", "tourPlans.json"},
    {"documents", "documents.json"},
    {"invoices", "invoices.json"},
}};

QString TourFiles::id() const { return QFileInfo(folder).fileName(); }
bool TourFiles::isTour() const { return QFileInfo::exists(path("tour.json")); }

// ---- reading ----

// Lost when the file is damaged and tour.json may never have held the list.
template<class T>
TourFiles::ListState TourFiles::readList(Records<T> &list, const ListFile &file, const JsonObject &marks) const {
    const JsonFile stored = JsonFile::read(path(file.name));
    if (stored.state == JsonFile::Missing) return ListState::Known;
    const Json::List &known = marks[QString(file.key)].list();
    if (stored.state != JsonFile::Fine || !stored.content.isList()) {
        debugPrint(QStringLiteral("Error reading %1: %2").arg(file.name, stored.problem));
        return known.isEmpty() && list.isEmpty() ? ListState::Lost : ListState::Known;
    }
    if (known.contains(markOf(stored.content))) return ListState::Known;
    // A cloud drive brings one file after the other, some of them hours later, and may mix those of two computers.
    if (!known.isEmpty() && isSealed(path(file.name))) return ListState::Known;
    list = Records<T>::read(stored.content.list(), file.name);
    return ListState::Edited;
}

TourFiles::Found TourFiles::read() const {
    const JsonFile stored = JsonFile::read(path("tour.json"));
    if (stored.state == JsonFile::Missing) return {};
    try {
        if (stored.state == JsonFile::Blank) throw ReadError("it is empty");
        if (!stored.content.isMap()) throw ReadError(stored.problem.isEmpty() ? "it holds no tour" : stored.problem);
        JsonObject map = stored.content.map();
        map.set("id", id());
        const JsonObject marks = map[marksKey].map();
        map.remove(marksKey);
        Tour tour = Tour::fromMap(map);
        const std::array states{readList(tour.tourPlans, listFiles[0], marks),
                                readList(tour.documents, listFiles[1], marks),
                                readList(tour.invoices, listFiles[2], marks)};
        Found found{.isEdited = std::ranges::find(states, ListState::Edited) != states.end()};
        for (size_t i = 0; i < listFiles.size(); ++i)
            if (states[i] == ListState::Lost) found.lostLists << listFiles[i].key;
        if (map.contains(TourLineage::key)) found.included = TourLineage::in(map);
        found.tour = shared(std::move(tour));
        return found;
    } catch (const ReadError &error) {
        const QString problem = QString::fromUtf8(error.what());
        debugPrint(QStringLiteral("[REPO] Error reading local tour %1: %2").arg(id(), problem));
        return {.problem = problem};
    }
}

// ---- writing ----

void TourFiles::write(const Tour &tour, const std::optional<TourLineage> &included) const {
    JsonObject map = tour.toMap(), marks;
    if (included) map.set(TourLineage::key, included->stored());
    QList<ListFile> outdated;
    for (const ListFile &file : listFiles) {
        const Json &list = map[QString(file.key)];
        const Json before = JsonFile::read(path(file.name), list).content;
        marks.set(file.key, QStringList{markOf(list), markOf(before)});
        if (before != list) outdated << file;
    }
    map.set(marksKey, marks);
    writeFileAtomically(path("tour.json"), Json(map).toUtf8());
    for (const ListFile &file : outdated) writeList(file, map[QString(file.key)]);
}

// By now the tour is stored: what the disk refuses here follows with the next change.
void TourFiles::writeList(const ListFile &file, const Json &list) const {
    const QString place = path(file.name);
    try {
        if (JsonFile::read(place).state != JsonFile::Damaged || setAside(place))
            writeFileAtomically(place, sealed(list.toUtf8()));
    } catch (const FileError &error) {
        debugPrint(QStringLiteral("[REPO] Error writing ") + error.what());
    }
}

bool TourFiles::remove() const {
    if (!QFileInfo::exists(folder)) return true;
    for (int attempt = 0; attempt < 2; ++attempt) {
        QFile::remove(path("tour.json"));
        if (removeFolder(folder)) return true;
        QThread::msleep(attempt == 0 ? 500 : 0); // a virus scanner or a viewer may let go of it
    }
    if (!isTour()) return true;
    QFile emptied(path("tour.json"));
    return emptied.open(QIODevice::WriteOnly | QIODevice::Truncate);
}

bool TourFiles::moveTo(const TourFiles &other) const {
    const QString from = QFileInfo(folder).path(), to = QFileInfo(other.folder).path();
    if (!QFileInfo::exists(folder) || !makeOwnFolder(to) || !removeFolder(other.folder)) return false;
    if (!QDir().rename(folder, other.folder)) return false;
    syncFolder(to);
    syncFolder(from);
    return true;
}
