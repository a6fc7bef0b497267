#pragma once
// What a tour remembers of inquiries that are on their way. It is there before an e-mail leaves and goes when it is
// known what became of that, so that a program that ends in between, and another computer, leave no venue in doubt.
#include "features/tours/domain/tour.h"

struct InquiryTrace {
    QString id;                    // of those who are sending
    QString computer;              // theirs
    std::optional<DateTime> since; // none: they have stopped
    QStringList uncertain;         // keys of the venues that may have got an inquiry
    bool operator==(const InquiryTrace &) const = default;
};

QList<InquiryTrace> inquiryTraces(const Tour &tour);
Tour withTrace(Tour tour, const InquiryTrace &trace); // one that tells nothing is removed
Tour withTracesEnded(Tour tour, const std::function<bool(const InquiryTrace &)> &isOver); // of who sends no more

QStringList uncertainVenues(const Tour &tour); // keys
// The user knows it now: these are contacted or not, and no longer uncertain.
Tour withCertainty(Tour tour, const QStringList &venueKeys, bool areContacted);
