#include "features/tours/data/compared_copy.h"

#include "features/tours/data/answered_tour.h"
#include "features/tours/data/vague_copies.h"

namespace {

bool isWholeHere(const LocalTour &local) { return local.tour && !local.tour->isSummary; }

} // namespace

ComparedCopy::ComparedCopy(const LocalTour &local, const CloudCopy &cloud)
    : TourHere(isWholeHere(local) ? TourHere(local) : TourHere()) {
    theirs = readAnswer(*cloud.answer, knownOf(*cloud.answer));
    theirs.set("id", local.id);
    for (const QString &key : local.lostLists) // the user didn't empty it
        mine.set(key, (kept.isEmpty() ? theirs : newest.tour)[key]);
    catchUp(local);
    readLineage(*cloud.answer);
    common = readCommon(local.now);
}

// What it doesn't mention is as in the upload that it names: the newest copy may never have arrived.
JsonObject ComparedCopy::knownOf(const JsonObject &answer) const {
    const TourState named = TourLineage::in(answer).states.value(0);
    const auto isNamed = [&named](const Copy &copy) { return copy.state.isFormOf(named); };
    const auto found = std::ranges::find_if(kept.rbegin(), kept.rend(), isNamed);
    JsonObject tour = found == kept.rend() ? JsonObject() : read(*found).tour;
    if (!tour.isEmpty()) return tour;
    return kept.isEmpty() ? mine : newest.tour;
}

// The web service changes tours by itself, and the name of the upload stays.
void ComparedCopy::readLineage(const JsonObject &answer) {
    lineage = TourLineage::in(answer);
    if (lineage.states.isEmpty()) lineage.states << TourState();
    QString &content = lineage.states.first().content;
    const QString uploaded = std::exchange(content, contentHash(theirs));
    isAsUploaded = content == uploaded && !isUnderOldName(*this);
    const bool isNew = !isFirst() && state().isNamed() && !included.includesUpload(state());
    isHalf = isNew && !isAsUploaded && isInPart(answer, theirs);
}

// ---- what both were built on ----

QList<KnownTour> ComparedCopy::readCommon(Instant now) {
    if (isIncluded()) { // nothing is new there but maybe candidates
        JsonObject same = theirs;
        same.set("discoveredVenues", newest.tour[u"discoveredVenues"]);
        return {{same}};
    }
    QList<KnownTour> tours;
    while (tours.isEmpty() && !kept.isEmpty()) {
        for (const Copy &copy : commonCopies(now)) {
            const JsonObject tour = read(copy).tour;
            if (tour.isEmpty())
                kept.removeOne(copy);
            else
                tours.append({tour, copy.origin});
        }
    }
    return tours;
}

QList<KeptCopies::Copy> ComparedCopy::commonCopies(Instant now) const {
    const QList<TourState> known = states();
    if (known.last().content == state().content) return kept.last(1);
    const CommonState common = commonState(known, lineage);
    if (isVague(lineage, common, known)) return kept.sliced(firstPossible(*this, common, now));
    return {kept[std::max<qsizetype>(0, common.place)]}; // when it includes none, the oldest is closest to it
}

// ---- whether there is anything new ----

bool ComparedCopy::isNewestKept() const {
    return last && last->state.content == state().content && (!state().isNamed() || last->state == state());
}

bool ComparedCopy::isOlderKept() const {
    if (isUnderOldName(*this)) return false;
    if (state().isNamed()) return isIncluded() || std::ranges::find(kept, state(), &Copy::state) != kept.end();
    const Copy *newest = newestFromThere();
    return newest && newest->state.content == state().content;
}

bool ComparedCopy::isRepeated() const {
    const Copy *newest = newestFromThere();
    if (!newest || isNewestKept() || newest->state.content == state().content) return false;
    if (state().isNamed() && !isIncluded()) return false;
    return std::ranges::any_of(
        kept, [this](const Copy &copy) { return copy.isFromThere() && copy.state.content == state().content; });
}
