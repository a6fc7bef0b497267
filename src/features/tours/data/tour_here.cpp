#include "features/tours/data/tour_here.h"

namespace {

// The program ended while it took over what it had read. That is read again.
bool isLastNotTakenOver(const std::optional<TourLineage> &included, const QList<KeptCopies::Copy> &kept) {
    const qsizetype last = kept.size() - 1;
    return last > 0 && included && kept[last].origin == KnownTour::Theirs && !isPartOf(*included, kept, last) &&
           isPartOf(*included, kept, last - 1);
}

// An earlier version wrote the tour, which doesn't say it.
TourLineage allOf(const QList<KeptCopies::Copy> &kept) {
    TourLineage included;
    for (const auto &copy : kept) included.states.prepend(copy.state);
    return included;
}

} // namespace

TourHere::TourHere(const LocalTour &local)
    : stored(local.tour->toMap()),
      mine(stored),
      original(local.copies.original(stored)),
      kept(local.copies.list()),
      copies(local.copies) {
    if (!kept.isEmpty()) last = kept.last();
    if (isLastNotTakenOver(local.included, kept)) kept.removeLast();
    readNewest();
    included = local.included ? *local.included : allOf(kept).with(newest.included);
}

void TourHere::readNewest() {
    while (!kept.isEmpty() && newest.tour.isEmpty()) {
        newest = copies.read(kept.last(), stored);
        if (newest.tour.isEmpty()) kept.removeLast();
    }
}

// The files of a tour may be older than the copies beside them: they came from a backup, or another computer changes
// them, too. Then both are joined, by the newest state that both include.
void TourHere::catchUp(const LocalTour &local) {
    if (!local.included || kept.isEmpty() || isPartOf(included, kept, kept.size() - 1)) return;
    const auto isInNewest = [this](qsizetype place) {
        return !newest.state.isNamed() || isPartOf(newest.included, kept, place);
    };
    JsonObject common;
    if (newest.included.includesForm(included.states.value(0)))
        common = mine;
    else if (newest.included.includesForm(original.state))
        common = original.tour;
    for (qsizetype place = kept.size() - 2; place >= 0 && common.isEmpty(); --place)
        if (isPartOf(included, kept, place) && isInNewest(place)) common = read(kept[place]).tour;
    mine = common.isEmpty() ? joinTours({{common}}, newest.tour, mine) : joinTours({{common}}, mine, newest.tour);
    included = included.with(newest.included);
}

QList<TourState> TourHere::states() const {
    QList<TourState> states;
    for (const Copy &copy : kept) states << copy.state;
    return states;
}

const KeptCopies::Copy *TourHere::newestFromThere() const {
    const auto found = std::ranges::find_if(kept.rbegin(), kept.rend(), &Copy::isFromThere);
    return found == kept.rend() ? nullptr : &*found;
}

const TourState *TourHere::underWay() const { return last && last->origin == KnownTour::Sent ? &last->state : nullptr; }
