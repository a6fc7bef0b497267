#include "features/inquiries/domain/inquiry_trace.h"

#include "core/values/fields.h"
#include "features/itinerary/domain/itinerary_changes.h"

namespace {

// Each has a member of its own in the tour, so that computers don't write over each other's.
const QString memberName = "inquiries_";

InquiryTrace readTrace(const QString &id, const Json &stored) {
    return {.id = id,
            .computer = stored[u"computer"].toString(),
            .since = as::date(stored[u"since"]),
            .uncertain = as::anyListOf<as::text>(stored[u"uncertain"])};
}

} // namespace

QList<InquiryTrace> inquiryTraces(const Tour &tour) {
    QList<InquiryTrace> traces;
    for (const auto &[key, value] : tour.others)
        if (key.startsWith(memberName) && value.isMap()) traces << readTrace(key.mid(memberName.size()), value);
    return traces;
}

Tour withTrace(Tour tour, const InquiryTrace &trace) {
    const QString key = memberName + trace.id;
    if (trace.since || !trace.uncertain.isEmpty())
        tour.others.set(
            key,
            JsonObject{{"computer", trace.computer}, {"since", stored(trace.since)}, {"uncertain", trace.uncertain}});
    else
        tour.others.remove(key);
    return tour;
}

Tour withTracesEnded(Tour tour, const std::function<bool(const InquiryTrace &)> &isOver) {
    for (InquiryTrace trace : inquiryTraces(tour)) {
        if (!trace.since || !isOver(trace)) continue;
        trace.since.reset();
        tour = withTrace(std::move(tour), trace);
    }
    return tour;
}

QStringList uncertainVenues(const Tour &tour) {
    QStringList keys;
    for (const InquiryTrace &trace : inquiryTraces(tour)) keys << trace.uncertain;
    keys.removeDuplicates();
    return keys;
}

Tour withCertainty(Tour tour, const QStringList &venueKeys, bool areContacted) {
    for (InquiryTrace trace : inquiryTraces(tour)) {
        trace.uncertain.removeIf([&venueKeys](const QString &key) { return venueKeys.contains(key); });
        tour = withTrace(std::move(tour), trace);
    }
    if (areContacted)
        for (const QString &key : venueKeys) tour = withContacted(std::move(tour), key, true);
    return tour;
}
