#include "features/tours/data/tour_tree_swap.h"

#include "core/platform/atomic_file.h"
#include "features/tours/data/tour_files.h"

#include <QDir>
#include <QFileInfo>

namespace {

void moveOver(const QString &from, const QString &to) {
    if (!QDir().rename(from, to)) throw FileError(from + ": it can't be moved to " + to);
}

void removeTree(const QString &path) { QDir(path).removeRecursively(); }

} // namespace

TourTreeSwap::TourTreeSwap(QString toursFolder, const QString &userId) : place(std::move(toursFolder) + "/" + userId) {}

QStringList TourTreeSwap::incomingTours() const {
    QStringList tours;
    for (const QString &name : QDir(incoming()).entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        if (TourFiles(incoming() + "/" + name).read().tour) tours << name;
    return tours;
}

// From the moment "ready" exists the new tours count, whatever happens.
void TourTreeSwap::carryOut() const {
    removeTree(former());
    moveOver(incoming(), ready());
    const bool hadTours = QFileInfo::exists(place);
    try {
        if (hadTours) moveOver(place, former());
        moveOver(ready(), place);
    } catch (const FileError &) {
        if (hadTours && !QFileInfo::exists(place)) QDir().rename(former(), place);
        removeTree(ready());
        throw;
    }
    removeTree(former());
}

void TourTreeSwap::discard() const { removeTree(incoming()); }

QStringList TourTreeSwap::finishInterrupted(const QString &toursFolder) {
    QStringList users;
    for (const QString &name : QDir(toursFolder).entryList({"*.ready", "*.former", "*.incoming"}, QDir::Dirs)) {
        const TourTreeSwap swap(toursFolder, name.left(name.lastIndexOf('.')));
        swap.discard();
        if (QFileInfo::exists(swap.ready())) {
            if (QFileInfo::exists(swap.place)) {
                removeTree(swap.former());
                if (!QDir().rename(swap.place, swap.former())) continue;
            }
            if (!QDir().rename(swap.ready(), swap.place)) continue;
            users << QFileInfo(swap.place).fileName();
        }
        if (!QFileInfo::exists(swap.place)) QDir().rename(swap.former(), swap.place);
        removeTree(swap.former());
    }
    return users;
}
