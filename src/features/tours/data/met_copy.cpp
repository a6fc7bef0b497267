#include "features/tours/data/met_copy.h"

#include "features/tours/data/answered_tour.h"

namespace {

bool isHeard(const KeptCopies::Copy &copy) { return copy.origin != KnownTour::Sent; }
bool isSettled(const KeptCopies::Copy &copy) { return copy.isSettled; }

qsizetype placeOfLast(const QList<KeptCopies::Copy> &kept, bool (*is)(const KeptCopies::Copy &)) { // else 0
    return std::max<qsizetype>(0, kept.rend() - std::find_if(kept.rbegin(), kept.rend(), is) - 1);
}

} // namespace

MetCopy::MetCopy(const LocalTour &local, const CloudCopy &cloud) {
    if (local.tour && !local.tour->isSummary) {
        here = local.tour->toMap();
        readKept(local);
    }
    theirs = toldBy(*cloud.answer, kept.isEmpty() ? here : latest.tour);
    theirs.set("id", local.id);
    lineage = TourLineage::in(*cloud.answer);
    if (lineage.states.isEmpty()) lineage.states << TourState();
    QString &content = lineage.states.first().content;
    const QString uploaded = std::exchange(content, contentHash(theirs));
    isAsUploaded = content == uploaded && !isPutBack();
    common = readCommon(local);
    for (const QString &key : local.lost) // the user didn't empty it
        here.set(key, (kept.isEmpty() ? theirs : latest.tour)[key]);
}

void MetCopy::readKept(const LocalTour &local) {
    kept = local.copies.list();
    if (!kept.isEmpty()) last = kept.last();
    kept.removeIf([](const Copy &copy) { return copy.origin == KnownTour::Coming; });
    while (!kept.isEmpty() && latest.tour.isEmpty()) {
        latest = local.copies.read(kept.last());
        if (latest.tour.isEmpty()) kept.removeLast();
    }
}

bool MetCopy::isLast() const {
    if (!last || last->state.content != state().content) return false;
    return last->origin == KnownTour::Sent || !state().isNamed() || state() == last->state;
}

const KeptCopies::Copy *MetCopy::lastHeard() const {
    const auto heard = std::find_if(kept.rbegin(), kept.rend(), &isHeard);
    return heard == kept.rend() ? nullptr : &*heard;
}

bool MetCopy::isOlder() const {
    if (isPutBack()) return false;
    if (state().isNamed()) return isIncluded() || std::ranges::find(kept, state(), &Copy::state) != kept.end();
    const Copy *heard = lastHeard();
    return heard && heard->state.content == state().content;
}

// Older programs hand on the name that they have read. So an upload may come again that was changed since.
bool MetCopy::isPutBack() const {
    const Copy *heard = lastHeard();
    return heard && heard->state.isFormOf(state()) && heard->state.content != state().content;
}

// ---- what it was built on ----

QList<KnownTour> MetCopy::readCommon(const LocalTour &local) {
    if (isIncluded()) { // nothing new but maybe candidates
        JsonObject same = theirs;
        same.set("discoveredVenues", latest.tour[u"discoveredVenues"]);
        return {{same}};
    }
    QList<KnownTour> tours;
    while (tours.isEmpty() && !kept.isEmpty()) {
        for (const Copy &copy : commonCopies(local)) {
            const JsonObject tour = copy == kept.last() ? latest.tour : local.copies.read(copy).tour;
            if (tour.isEmpty())
                kept.removeOne(copy);
            else
                tours.append({tour, copy.origin});
        }
    }
    const bool isComing = last && last->origin == KnownTour::Coming;
    if (!tours.isEmpty() && isComing && (!state().isNamed() || lineage.includes(last->state)))
        tours.append({local.copies.read(*last).tour, KnownTour::Coming});
    return tours;
}

QList<KeptCopies::Copy> MetCopy::commonCopies(const LocalTour &local) const {
    QList<TourState> states;
    for (const Copy &copy : kept) {
        states << copy.state;
        if (copy.state.content.isEmpty()) states.last().content = contentHash(local.copies.read(copy).tour);
    }
    if (states.last().content == state().content) return kept.last(1);
    const qsizetype possible = firstPossible(local, states);
    if (!state().isNamed()) return kept.sliced(possible);
    const auto [first, last] = commonStates(states, lineage);
    const qsizetype from = first == last ? first : std::max(first, possible);
    return kept.sliced(from, last - from + 1);
}

// A copy without a name doesn't say what it includes. Whoever changed the tour knows what was settled before. And nobody
// uploads what had been there already, unless they put something back; right after an upload from here they may not have
// seen that.
qsizetype MetCopy::firstPossible(const LocalTour &local, const QList<TourState> &states) const {
    const qsizetype heard = placeOfLast(kept, &isHeard);
    const bool isFresh = kept[heard].time > (local.now - untilSettled).milliseconds();
    for (qsizetype i = 0; i < kept.size() && !isFresh; ++i)
        if (states[i].content == state().content && isHeard(kept[i]) &&
            sameTour(local.copies.read(kept[i]).tour, theirs))
            return heard;
    return placeOfLast(kept, &isSettled);
}
