#pragma once
// What a tour remembers of inquiries that may have arrived: each computer that sends some leaves a trace there. It is
// written before an e-mail leaves, so that a program that ends in between leaves no venue in doubt.
#include "features/tours/domain/tour.h"

struct InquiredVenue { // that may have got an inquiry
    QString key;
    QString address; // tells which one it is when its key has changed
    bool operator==(const InquiredVenue &) const = default;
};

struct InquiryTrace {
    QString computer;
    QString mark; // of the latest inquiry: when copies are joined, a later state is never taken for an earlier one
    QList<InquiredVenue> uncertain;
    bool operator==(const InquiryTrace &) const = default;
};

InquiryTrace traceOf(const Tour &tour, const QString &computer);
Tour withTrace(Tour tour, const InquiryTrace &trace); // in place of that of its computer

QStringList uncertainVenues(const Tour &tour); // their keys by now
Tour withoutOldDoubts(Tour tour);              // of venues that count as contacted by now, or have left the tour

// The user knows it now: these are contacted or not, and no longer uncertain.
Tour withCertainty(Tour tour, const QStringList &venueKeys, bool areContacted);
