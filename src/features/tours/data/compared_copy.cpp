#include "features/tours/data/compared_copy.h"

#include "features/tours/data/answered_tour.h"
#include "features/tours/domain/record_join.h"

namespace {

bool isHeard(const KeptCopies::Copy &copy) { return copy.origin != KnownTour::Sent; }
bool isKnownToAll(const KeptCopies::Copy &copy) { return copy.isKnownToAll; }

qsizetype placeOfLast(const QList<KeptCopies::Copy> &kept, bool (*is)(const KeptCopies::Copy &)) { // else 0
    return std::max<qsizetype>(0, kept.rend() - std::find_if(kept.rbegin(), kept.rend(), is) - 1);
}

// Whether `theirs` has something that came from `before` to `after`.
bool reflects(const Json &before, const Json &after, const Json &theirs) {
    if (sameContent(before, after) || isNothing(theirs)) return false;
    if (after.isMap() && theirs.isMap())
        return std::ranges::any_of(after.map(), [&](const JsonObject::Member &member) {
            return reflects(before[member.key], member.value, theirs[member.key]);
        });
    if (!after.isList()) return sameContent(after, theirs);
    QSet<QByteArray> old, there;
    for (const Json &element : before.list()) old.insert(contentOf(element));
    for (const Json &element : theirs.list()) there.insert(contentOf(element));
    return std::ranges::any_of(after.list(), [&](const Json &element) {
        const QByteArray content = contentOf(element);
        return !old.contains(content) && there.contains(content);
    });
}

bool sameCandidates(const JsonObject &a, const JsonObject &b) {
    const QString key = "discoveredVenues";
    return sameTour({{key, a[key]}}, {{key, b[key]}});
}

} // namespace

ComparedCopy::ComparedCopy(const LocalTour &local, const CloudCopy &cloud) {
    if (local.tour && !local.tour->isSummary) {
        mine = stored = local.tour->toMap();
        original = local.copies.original();
        readKept(local);
    }
    theirs = readAnswer(*cloud.answer, kept.isEmpty() ? mine : newest.tour);
    theirs.set("id", local.id);
    for (const QString &key : local.lostLists) // the user didn't empty it
        mine.set(key, (kept.isEmpty() ? theirs : newest.tour)[key]);
    catchUp(local);
    lineage = TourLineage::in(*cloud.answer);
    if (lineage.states.isEmpty()) lineage.states << TourState();
    QString &content = lineage.states.first().content;
    const QString uploaded = std::exchange(content, contentHash(theirs));
    isAsUploaded = content == uploaded && !isPutBack();
    common = readCommon(local);
}

void ComparedCopy::readKept(const LocalTour &local) {
    kept = local.copies.list();
    if (!kept.isEmpty()) last = kept.last();
    if (isNotTakenOver(local)) kept.removeLast();
    while (!kept.isEmpty() && newest.tour.isEmpty()) {
        newest = local.copies.read(kept.last());
        if (newest.tour.isEmpty()) kept.removeLast();
    }
    if (local.included) {
        included = *local.included;
        return;
    }
    for (const Copy &copy : kept) included.states.prepend(copy.state); // nobody can tell
    included = included.with(newest.included);
}

// The program ended while it took over what it had read. That is read again.
bool ComparedCopy::isNotTakenOver(const LocalTour &local) const {
    const qsizetype end = kept.size() - 1;
    return end > 0 && local.included && kept[end].origin == KnownTour::Theirs &&
           !isPartOf(*local.included, kept, end) && isPartOf(*local.included, kept, end - 1);
}

// The files of a tour may be older than the copies beside them: they came from a backup, or another computer changes
// them, too.
void ComparedCopy::catchUp(const LocalTour &local) {
    if (!local.included || kept.isEmpty() || isPartOf(included, kept, kept.size() - 1)) return;
    const auto isInLatest = [this](qsizetype place) {
        return !newest.state.isNamed() || isPartOf(newest.included, kept, place);
    };
    JsonObject before;
    if (newest.included.includesForm(included.states.value(0)))
        before = mine;
    else if (newest.included.includesForm(original.state))
        before = original.tour;
    for (qsizetype i = kept.size() - 2; i >= 0 && before.isEmpty(); --i)
        if (isPartOf(included, kept, i) && isInLatest(i)) before = local.copies.read(kept[i]).tour;
    mine = before.isEmpty() ? joinTours({{before}}, newest.tour, mine) : joinTours({{before}}, mine, newest.tour);
    included = included.with(newest.included);
}

bool ComparedCopy::isLast() const {
    return last && last->state.content == state().content && (!state().isNamed() || state() == last->state);
}

const KeptCopies::Copy *ComparedCopy::lastHeard() const {
    const auto heard = std::find_if(kept.rbegin(), kept.rend(), &isHeard);
    return heard == kept.rend() ? nullptr : &*heard;
}

bool ComparedCopy::isOlder() const {
    if (isPutBack()) return false;
    if (state().isNamed()) return isIncluded() || std::ranges::find(kept, state(), &Copy::state) != kept.end();
    const Copy *heard = lastHeard();
    return heard && heard->state.content == state().content;
}

bool ComparedCopy::isRepeated() const {
    const Copy *heard = lastHeard();
    if (!heard || isLast() || heard->state.content == state().content || (state().isNamed() && !isIncluded()))
        return false;
    return std::ranges::any_of(
        kept, [this](const Copy &copy) { return isHeard(copy) && copy.state.content == state().content; });
}

// Older programs hand on the name that they have read. So an upload may come again that was changed since.
bool ComparedCopy::isPutBack() const {
    const Copy *heard = lastHeard();
    return heard && heard->state.isFormOf(state()) && heard->state.content != state().content;
}

// ---- what it was built on ----

QList<KnownTour> ComparedCopy::readCommon(const LocalTour &local) {
    if (isIncluded()) { // nothing new but maybe candidates
        JsonObject same = theirs;
        same.set("discoveredVenues", newest.tour[u"discoveredVenues"]);
        return {{same}};
    }
    QList<KnownTour> tours;
    while (tours.isEmpty() && !kept.isEmpty()) {
        for (const Copy &copy : commonCopies(local)) {
            const JsonObject tour = copy == kept.last() ? newest.tour : local.copies.read(copy).tour;
            if (tour.isEmpty())
                kept.removeOne(copy);
            else
                tours.append({tour, copy.origin});
        }
    }
    return tours;
}

QList<KeptCopies::Copy> ComparedCopy::commonCopies(const LocalTour &local) const {
    QList<TourState> states;
    for (const Copy &copy : kept) {
        states << copy.state;
        if (copy.state.content.isEmpty()) states.last().content = contentHash(local.copies.read(copy).tour);
    }
    if (states.last().content == state().content) return kept.last(1);
    const qsizetype possible = firstPossible(local, states);
    if (!state().isNamed()) return kept.sliced(latestReflected(local, possible));
    const auto [first, last] = commonStates(states, lineage);
    const qsizetype from = first == last ? first : std::max(first, possible);
    return kept.sliced(from, last - from + 1);
}

// Of which theirs repeats something that was new in it.
qsizetype ComparedCopy::latestReflected(const LocalTour &local, qsizetype possible) const {
    Json after = newest.tour;
    for (qsizetype i = kept.size() - 1; i > possible; --i) {
        const Json before = local.copies.read(kept[i - 1]).tour;
        if (reflects(ownContent(before.map()), ownContent(after.map()), ownContent(theirs))) return i;
        after = before;
    }
    return possible;
}

// Else somebody has found others who may not know more than that.
bool ComparedCopy::hasCandidatesOf(const QList<Copy> &copies, const LocalTour &local) const {
    return std::ranges::any_of(copies,
                               [&](const Copy &copy) { return sameCandidates(local.copies.read(copy).tour, theirs); });
}

// A copy without a name doesn't say what it includes. Whoever changed the tour knows what was settled before. And nobody
// uploads what had been there already, unless they put something back; right after an upload from here they may not have
// seen that.
qsizetype ComparedCopy::firstPossible(const LocalTour &local, const QList<TourState> &states) const {
    const qsizetype heard = placeOfLast(kept, &isHeard);
    const bool isFresh = kept[heard].time > (local.now - untilKnownToAll).milliseconds();
    for (qsizetype i = 0; i < kept.size() && !isFresh; ++i)
        if (states[i].content == state().content && isHeard(kept[i]) && hasCandidatesOf({kept[i], kept[heard]}, local))
            return heard;
    return placeOfLast(kept, &isKnownToAll);
}
