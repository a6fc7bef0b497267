#include "features/inquiries/domain/inquiry_trace.h"

#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_changes.h"

namespace {

const QString memberName = "inquiries_"; // of each computer in the tour

InquiryTrace readTrace(const QString &computer, const Json &stored) {
    InquiryTrace trace{.computer = computer, .mark = stored[u"mark"].toString()};
    for (const Json &venue : stored[u"uncertain"].list())
        trace.uncertain.append({venue[u"venue"].toString(), venue[u"address"].toString()});
    return trace;
}

QList<InquiryTrace> inquiryTraces(const Tour &tour) {
    QList<InquiryTrace> traces;
    for (const auto &[key, value] : tour.others)
        if (key.startsWith(memberName)) traces << readTrace(key.mid(memberName.size()), value);
    return traces;
}

// The venues may have been renamed since, here or elsewhere.
class VenuesByNow {
public:
    explicit VenuesByNow(const Tour &tour) : venues(tour.savedVenues), keys(keysOf(venues)) {}
    QString keyOf(const InquiredVenue &inquired) const {
        if (keys.contains(inquired.key) || inquired.address.isEmpty()) return inquired.key;
        for (const auto &venue : venues)
            if (inquired.address.compare(venue->contactEmail.value_or(QString()), Qt::CaseInsensitive) == 0)
                return venue->key();
        return inquired.key;
    }

private:
    const Records<Venue> venues;
    const QSet<QString> keys;
};

} // namespace

InquiryTrace traceOf(const Tour &tour, const QString &computer) {
    return readTrace(computer, tour.others[memberName + computer]);
}

Tour withTrace(Tour tour, const InquiryTrace &trace) {
    Json::List uncertain;
    for (const auto &[key, address] : trace.uncertain) uncertain << JsonObject{{"venue", key}, {"address", address}};
    tour.others.set(memberName + trace.computer, JsonObject{{"mark", trace.mark}, {"uncertain", uncertain}});
    return tour;
}

QStringList uncertainVenues(const Tour &tour) {
    QList<InquiredVenue> uncertain;
    for (const InquiryTrace &trace : inquiryTraces(tour)) uncertain << trace.uncertain;
    if (uncertain.isEmpty()) return {};
    const VenuesByNow venues(tour);
    QStringList keys;
    for (const InquiredVenue &venue : std::as_const(uncertain)) keys << venues.keyOf(venue);
    keys.removeDuplicates();
    return keys;
}

Tour withoutOldDoubts(Tour tour) {
    const QList<InquiryTrace> traces = inquiryTraces(tour);
    if (traces.isEmpty()) return tour;
    const VenuesByNow venues(tour);
    QSet<QString> open;
    for (const auto &venue : tour.savedVenues)
        if (!venue->contacted) open << venue->key();
    for (InquiryTrace trace : traces) {
        trace.uncertain.removeIf([&](const InquiredVenue &venue) { return !open.contains(venues.keyOf(venue)); });
        tour = withTrace(std::move(tour), trace); // without what older versions said of it
    }
    return tour;
}

Tour withCertainty(Tour tour, const QStringList &venueKeys, bool areContacted) {
    const VenuesByNow venues(tour);
    QStringList known = venueKeys;
    const auto isKnown = [&](const InquiredVenue &venue) {
        const QString key = venues.keyOf(venue);
        if (!venueKeys.contains(venue.key) && !venueKeys.contains(key)) return false;
        known << key;
        return true;
    };
    for (InquiryTrace trace : inquiryTraces(tour))
        if (trace.uncertain.removeIf(isKnown)) tour = withTrace(std::move(tour), trace);
    return areContacted ? withContacted(std::move(tour), QSet(known.begin(), known.end()), true) : tour;
}
