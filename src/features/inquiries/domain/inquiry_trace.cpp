#include "features/inquiries/domain/inquiry_trace.h"

#include "core/values/fields.h"
#include "features/itinerary/domain/itinerary_changes.h"

namespace {

const QString memberName = "inquiries_"; // of each computer in the tour

InquiryTrace readTrace(const QString &computer, const Json &stored) {
    return {.computer = computer,
            .mark = stored[u"mark"].toString(),
            .isSending = stored[u"isSending"].toBool(),
            .uncertain = as::anyListOf<as::text>(stored[u"uncertain"])};
}

} // namespace

QList<InquiryTrace> inquiryTraces(const Tour &tour) {
    QList<InquiryTrace> traces;
    for (const auto &[key, value] : tour.others)
        if (key.startsWith(memberName)) traces << readTrace(key.mid(memberName.size()), value);
    return traces;
}

InquiryTrace traceOf(const Tour &tour, const QString &computer) {
    return readTrace(computer, tour.others[memberName + computer]);
}

Tour withTrace(Tour tour, const InquiryTrace &trace) {
    tour.others.set(memberName + trace.computer,
                    JsonObject{{"mark", trace.mark}, {"isSending", trace.isSending}, {"uncertain", trace.uncertain}});
    return tour;
}

Tour withoutTrace(Tour tour, const InquiryTrace &trace) {
    if (traceOf(tour, trace.computer) == trace) tour.others.remove(memberName + trace.computer);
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
        const auto isKnown = [&venueKeys](const QString &key) { return venueKeys.contains(key); };
        if (trace.uncertain.removeIf(isKnown)) tour = withTrace(std::move(tour), trace);
    }
    if (areContacted)
        for (const QString &key : venueKeys) tour = withContacted(std::move(tour), key, true);
    return tour;
}
