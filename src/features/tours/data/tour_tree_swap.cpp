#include "features/tours/data/tour_tree_swap.h"

#include "core/platform/atomic_file.h"
#include "core/platform/make_own_folder.h"
#include "core/platform/remove_folder.h"
#include "core/values/ids.h"
#include "features/tours/data/tour_files.h"

#include <QDir>
#include <QFileInfo>
#include <QSet>

#ifdef Q_OS_UNIX
#include <unistd.h>
#endif

namespace {

void syncDisk() {
#ifdef Q_OS_UNIX
    ::sync();
#endif
}

bool exists(const QString &path) { return QFileInfo::exists(path); }
void removeTree(const QString &path) {
    if (QFileInfo(path).isSymLink())
        QFile::remove(path); // what a user keeps behind it stays his
    else
        removeFolder(path);
}

} // namespace

TourTreeSwap::TourTreeSwap(const QString &toursFolder, const QString &userId) : place(toursFolder + "/" + userId) {
    if (!safePathPart(userId)) throw FileError("No folder can have the name of this user: " + userId);
}

QStringList TourTreeSwap::incomingTours() const {
    QStringList tours;
    for (const QString &name : QDir(incoming()).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (TourFiles(incoming() + "/" + name).read().tour) tours << name;
    return tours;
}

void TourTreeSwap::carryOut() const {
    syncDisk(); // else a power cut could take the new tours when the old ones are gone already
    finish();   // of an earlier one
    if (exists(former())) throw FileError(former() + ": it is in the way");
    if (!QDir().rename(incoming(), ready()) || !exchange())
        throw FileError(place + ": the new tours can't be put there");
}

bool TourTreeSwap::exchange() const {
    makeOwnFolder(place);
    if (exists(former()) || QDir().rename(place, former())) {
        removeTree(place); // research may have written a table there in this moment
        if (QDir().rename(ready(), place)) {
            syncFolder(QFileInfo(place).path());
            return true;
        }
        removeTree(place);
        QDir().rename(former(), place);
    }
    if (exists(place) && QDir().rename(ready(), incoming())) discard(); // else the next start tries again
    return false;
}

// Under another name first: a folder that is half deleted must not look like a user's tours.
void TourTreeSwap::finish() const {
    removeTree(gone());
    if (exists(place) && exists(former()) && !QDir().rename(former(), gone()))
        throw FileError(former() + ": it can't be moved away");
    syncFolder(QFileInfo(place).path());
    removeTree(gone());
}

void TourTreeSwap::undo() const {
    discard();
    if (!exists(former()) || !QDir().rename(place, incoming())) return;
    QDir().rename(former(), place);
    syncFolder(QFileInfo(place).path());
    discard();
}

void TourTreeSwap::discard() const { removeTree(incoming()); }

QStringList TourTreeSwap::carryOutInterrupted(const QString &toursFolder) {
    QSet<QString> places;
    for (const QString &name : QDir(toursFolder).entryList({"*.ready", "*.former", "*.incoming", "*.gone"}, QDir::Dirs))
        places << name.left(name.lastIndexOf('.'));
    QStringList users;
    for (const QString &userId : places) {
        const TourTreeSwap swap(toursFolder, userId);
        swap.discard();
        removeTree(swap.gone());
        if (exists(swap.ready())) swap.exchange();
        if (!exists(swap.place))
            QDir().rename(swap.former(), swap.place);
        else if (exists(swap.former()))
            users << userId;
    }
    return users;
}
