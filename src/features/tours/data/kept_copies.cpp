#include "features/tours/data/kept_copies.h"

#include "core/platform/atomic_file.h"
#include "core/platform/json_file.h"
#include "core/platform/remove_folder.h"

#include <QDir>

namespace {

const QStringList origins{"theirs", "ours", "sent", "settled"};
constexpr qsizetype settled = 3; // whoever wrote it

// The newest ones, and some older ones that lie ever farther apart.
constexpr qsizetype newest = 6, older = 6;

// Between neighbours that are closest for its age. The first one stays.
qsizetype leastNeeded(const QList<KeptCopies::Copy> &copies) {
    qsizetype least = 1;
    double closest = std::numeric_limits<double>::infinity();
    for (qsizetype i = 1; i < copies.size() - newest; ++i) {
        const double apart =
            double(copies[i + 1].time - copies[i - 1].time) / double(copies.last().time - copies[i].time);
        if (apart >= closest) continue;
        closest = apart;
        least = i;
    }
    return least;
}

} // namespace

QString KeptCopies::Copy::name() const {
    const QString &from = origins[isKnownToAll ? settled : qsizetype(origin)];
    return QString::number(time) + "." + from + "." + state.text() + ".json";
}

QList<KeptCopies::Copy> KeptCopies::list() const {
    QList<Copy> copies;
    for (const auto &name : QDir(folder).entryList({"*.json"}, QDir::Files)) {
        const QStringList parts = name.chopped(5).split('.');
        const auto origin = origins.indexOf(parts.value(1));
        const auto state = TourState::fromText(parts.mid(2).join('.'));
        if (origin >= 0 && state)
            copies.append({parts[0].toLongLong(), origin == settled ? KnownTour::Theirs : Origin(origin), *state,
                           origin == settled});
    }
    std::sort(copies.begin(), copies.end(), [](const Copy &a, const Copy &b) { return a.time < b.time; });
    return copies;
}

bool KeptCopies::wasThere() const { return std::ranges::any_of(list(), &Copy::isFromThere); }

KeptTour KeptCopies::latestThere() const {
    const auto copies = list();
    const auto latest = std::ranges::find_if(copies.rbegin(), copies.rend(), &Copy::isFromThere);
    return latest == copies.rend() ? KeptTour() : read(*latest);
}

KeptTour KeptCopies::read(const Copy &copy, const JsonObject &like) const {
    KeptTour kept = readFile(path(copy), like);
    kept.state = copy.state;
    return kept;
}

KeptTour KeptCopies::readFile(const QString &path, const JsonObject &like) const {
    KeptTour kept{{}, JsonFile::read(path, like).content.map(), {}};
    kept.included = TourLineage::in(kept.tour);
    kept.state = kept.included.states.value(0);
    kept.tour.remove(TourLineage::key);
    return kept;
}

void KeptCopies::add(Origin origin, const KeptTour &tour, Instant now) const {
    auto copies = list();
    const qint64 next = copies.isEmpty() ? 0 : copies.last().time + 1;
    JsonObject content = tour.tour;
    content.set(TourLineage::key, tour.included.stored());
    copies.append({std::max(next, now.milliseconds()), origin, tour.state});
    writeFileAtomically(path(copies.last()), Json(content).toUtf8());
    while (copies.size() > newest + older) QFile::remove(path(copies.takeAt(leastNeeded(copies))));
}

bool KeptCopies::lacksOriginal(const std::optional<TourLineage> &included, bool isPending) const {
    auto copies = list(); // a damaged disk, or a drive that has only their names here, gives none of them
    while (!copies.isEmpty() && read(copies.last()).tour.isEmpty()) copies.removeLast();
    if (copies.isEmpty()) return !isPending; // else it is new, or a backup that goes up as it is
    return included && !isPartOf(*included, copies, copies.size() - 1) && !included->includesUpload(original().state);
}

void KeptCopies::keepOriginal(const JsonObject &tour, const std::optional<TourLineage> &included) const {
    JsonObject content = tour;
    if (included) content.set(TourLineage::key, included->stored());
    writeFileAtomically(originalPath(), Json(content).toUtf8());
}

void KeptCopies::addToBackup() const {
    KeptTour latest = latestThere();
    if (latest.tour.isEmpty()) return; // the tour came from a backup, which may have brought it
    latest.tour.set(TourLineage::key, latest.included.under(latest.state).stored());
    writeFileAtomically(pathInBackup, Json(latest.tour).toUtf8());
}

void KeptCopies::confirm(Instant arrivedAt) const {
    const auto copies = list();
    if (copies.isEmpty() || copies.last().origin != KnownTour::Sent) return;
    const Copy &last = copies.last();
    rename(last, {std::max(last.time, arrivedAt.milliseconds()), KnownTour::Ours, last.state});
}

void KeptCopies::markKnownToAll(Instant now) const {
    const auto copies = list();
    const qint64 latest = (now - untilKnownToAll).milliseconds();
    const auto last = std::find_if(copies.rbegin(), copies.rend(),
                                   [latest](const Copy &copy) { return copy.isFromThere() && copy.time <= latest; });
    if (last == copies.rend() || last->isKnownToAll) return;
    Copy settled = *last;
    settled.isKnownToAll = true;
    rename(*last, settled);
}

void KeptCopies::rename(const Copy &from, const Copy &to) const {
    if (!QFile::rename(path(from), path(to))) throw FileError(path(from) + ": it can't be renamed");
}

void KeptCopies::forgetSent() const {
    const auto copies = list();
    if (!copies.isEmpty() && copies.last().origin == KnownTour::Sent) QFile::remove(path(copies.last()));
}

void KeptCopies::remove() const { removeFolder(folder); }

// The web service may have given an upload another form since, which the tour need not have.
bool isPartOf(const TourLineage &tour, const QList<KeptCopies::Copy> &copies, qsizetype place) {
    const TourState &state = copies[place].state;
    if (tour.states.contains(state)) return true;
    const auto isForm = [&state](const KeptCopies::Copy &copy) { return copy.state.isFormOf(state); };
    return tour.includesForm(state) && std::find_if(copies.begin(), copies.end(), isForm) == copies.begin() + place;
}
