#include "features/tours/domain/tour_lineage.h"

#include "core/values/fields.h"
#include "features/tours/domain/tour_join.h"

#include <QCryptographicHash>
#include <QHash>
#include <QRegularExpression>

namespace {

constexpr qsizetype newest = 10, most = 50; // 1.2 KB

const QString filledMark = "+";

// The newest states stay as they are; of the older ones each writer's latest is enough. A plain list would soon forget a
// machine on a slow line. What has only been here is part of what follows it.
QList<TourState> pruned(QList<TourState> states) {
    const QList<TourState> all = states;
    states.removeIf([&all](const TourState &state) {
        const auto followsIt = [&state](const TourState &other) { return other != state && other.comesAfter(state); };
        return state.content.isEmpty() && std::ranges::any_of(all, followsIt);
    });
    QHash<QString, qint64> latest;
    for (const TourState &state : states) latest[state.writer] = std::max(latest.value(state.writer), state.upload);
    QList<TourState> kept = states.first(std::min(newest, states.size()));
    for (const TourState &state : states.sliced(kept.size())) {
        const bool isLatest = state.isNamed() && state.upload == latest[state.writer];
        const auto isForm = [&state](const TourState &other) { return state.isFormOf(other); };
        if (isLatest && kept.size() < most && std::none_of(kept.begin(), kept.end(), isForm)) kept << state;
    }
    return kept;
}

// None before one that includes it.
QList<TourState> byTurns(QList<TourState> some, QList<TourState> others) {
    QList<TourState> all;
    while (!some.isEmpty() || !others.isEmpty()) {
        const bool isToWait = some.isEmpty() || (!all.isEmpty() && others.indexOf(some.first()) > 0);
        const TourState next = (isToWait && !others.isEmpty() ? others : some).takeFirst();
        if (!all.contains(next)) all << next;
        std::swap(some, others);
    }
    return all;
}

// The web service may have given an upload several forms, one after the other. That of the copy itself came after all
// others. Which one a later upload was built on stands in its list; else nobody knows, and too old a form loses nothing.
qsizetype formOf(qsizetype found, const QList<TourState> &known, const TourLineage &theirs) {
    if (theirs.states.first().isFormOf(known[found])) return found;
    qsizetype first = found;
    for (qsizetype i = found; i >= 0; --i) {
        if (theirs.states.contains(known[i]) && (i == found || known[i].isFormOf(known[found]))) return i;
        if (known[i].isFormOf(known[found])) first = i;
    }
    return first;
}

// Two machines may have come to the same under two names. Who puts something back repeats a content, too: that one stands
// behind what was there before.
qsizetype agreedAfter(qsizetype found, const QList<TourState> &known, const TourLineage &theirs) {
    qsizetype end = theirs.states.size();
    if (found >= 0) end = theirs.states.contains(known[found]) ? theirs.states.indexOf(known[found]) : 0;
    for (qsizetype i = known.size() - 1; i > found; --i)
        for (qsizetype place = 0; place < end; ++place)
            if (!known[i].content.isEmpty() && theirs.states[place].content == known[i].content) return i;
    return found;
}

} // namespace

QString TourState::text() const { return QStringLiteral("%1.%2.%3").arg(writer).arg(upload).arg(content); }

std::optional<TourState> TourState::fromText(const QString &text) {
    static const QRegularExpression form(R"(^([0-9a-z]{0,16})\.([0-9]{1,18})\.([0-9a-z]{0,16})$)");
    const auto parts = form.match(text);
    if (!parts.hasMatch()) return {};
    return TourState{parts.captured(1), parts.captured(2).toLongLong(), parts.captured(3)};
}

JsonObject ownContent(JsonObject tour) {
    for (const auto key : {u"id", u"isSummary", u"ownerId", u"createdAt", u"discoveredVenues"}) tour.remove(key);
    return tour;
}

QString contentHash(const JsonObject &tour) {
    return QCryptographicHash::hash(contentToHash(ownContent(tour)), QCryptographicHash::Sha1).toHex().first(10);
}

TourLineage TourLineage::in(const JsonObject &copy) {
    TourLineage lineage;
    for (const Json &text : as::list(copy[key]).value_or(Json::List())) {
        const QString list = text.toString().section(' ', 0, 0);
        const auto state = TourState::fromText(text.toString().section(' ', -1));
        if (list.startsWith(filledMark))
            lineage.filled << list.mid(filledMark.size());
        else if (state && list == text.toString())
            lineage.states << *state;
        else if (!list.isEmpty())
            lineage.lists[list] += state ? QList{*state} : QList<TourState>();
    }
    return lineage;
}

// Earlier versions pass over what stands there of single lists: "+invoices", "invoices", "invoices 3f0c72aa.12.9d81c0b7e2".
Json TourLineage::stored() const {
    QStringList texts;
    for (const TourState &state : states) texts << state.text();
    for (const auto &[list, included] : lists.asKeyValueRange()) {
        texts << list;
        for (const TourState &state : included) texts << list + ' ' + state.text();
    }
    for (const QString &list : filled) texts << filledMark + list;
    return texts;
}

void TourLineage::limit(const QString &list, const TourLineage &included) {
    const auto isPart = [&included](const TourState &state) { return included.includes(state); };
    lists.remove(list);
    if (!std::ranges::all_of(states, isPart)) lists.insert(list, included.states);
}

bool TourLineage::includesUpload(const TourState &state) const {
    return std::ranges::any_of(states, [&state](const TourState &other) { return other.comesAfter(state); });
}

qsizetype TourLineage::placeOf(const TourState &state) const {
    const auto includesIt = [&state](const TourState &other) {
        return state.isNamed() && other.isNamed() ? other.comesAfter(state) : other.content == state.content;
    };
    const auto found = std::find_if(states.begin(), states.end(), includesIt);
    return found == states.end() ? -1 : found - states.begin();
}

bool TourLineage::includesForm(const TourState &state) const {
    const auto isOtherForm = [&state](const TourState &other) {
        return other.isFormOf(state) && !other.content.isEmpty() && !state.content.isEmpty();
    };
    return includesUpload(state) && (states.contains(state) || std::ranges::none_of(states, isOtherForm));
}

bool TourLineage::isFull() const { return states.size() >= most; }

TourLineage TourLineage::with(const TourLineage &other) const {
    TourLineage all{pruned(byTurns(states, other.states))};
    for (const QString &list : lists.keys() + other.lists.keys())
        all.limit(list, {pruned(byTurns(of(list).states, other.of(list).states))});
    return all;
}

TourLineage TourLineage::under(const TourState &name) const {
    const auto place = states.indexOf(name);
    if (place < 0) return TourLineage{{name}}.with(*this);
    TourLineage named = *this;
    named.states.move(place, 0);
    return named;
}

CommonState commonState(const QList<TourState> &known, const TourLineage &theirs) {
    qsizetype newest = known.size() - 1;
    while (newest >= 0 && !theirs.includes(known[newest])) --newest;
    newest = agreedAfter(newest, known, theirs);
    if (newest < 0) return {-1, theirs.states};
    return {formOf(newest, known, theirs), theirs.states.first(std::max<qsizetype>(0, theirs.placeOf(known[newest])))};
}
