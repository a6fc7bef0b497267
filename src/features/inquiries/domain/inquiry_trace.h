#pragma once
// What a tour remembers of inquiries that are on their way: each computer that sends some leaves a trace there. It is
// written before an e-mail leaves, so that a program that ends in between, and another computer, leave no venue in
// doubt.
#include "features/tours/domain/tour.h"

struct InquiredVenue { // that may have got an inquiry
    QString key;
    QString address;      // tells which one it is when its key has changed
    bool isGuess = false; // of who has taken over from that computer, which knows better
    bool operator==(const InquiredVenue &) const = default;
};

struct InquiryTrace {
    QString computer;
    QString mark; // another one at each change: when copies are joined, a later state is never taken for an earlier one
    bool isSending = false;
    QList<InquiredVenue> uncertain;
    bool operator==(const InquiryTrace &) const = default;
};

QList<InquiryTrace> inquiryTraces(const Tour &tour);
InquiryTrace traceOf(const Tour &tour, const QString &computer);
InquiryTrace traceIn(const JsonObject &tour, const QString &computer); // as the web service has it
Tour withTrace(Tour tour, const InquiryTrace &trace);                  // in place of that of its computer
Tour withoutTrace(Tour tour, const InquiryTrace &trace);               // if it is still as it was then

QStringList uncertainVenues(const Tour &tour); // their keys by now
// What is no longer in question: venues that count as contacted by now, or have left the tour. Who is sending clears up
// for himself.
Tour withoutOldDoubts(Tour tour);

// The user knows it now: these are contacted or not, and no longer uncertain.
Tour withCertainty(Tour tour, const QStringList &venueKeys, bool areContacted);
