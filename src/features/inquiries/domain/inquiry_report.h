#pragma once
#include "features/inquiries/domain/open_inquiries.h"

// What became of inquiries that were to be sent.
struct InquiryReport {
    struct Unsent {
        Inquiry inquiry;
        QString why; // nothing when it was just not its turn any more
    };
    QList<Inquiry> sent;
    QList<Inquiry> uncertain; // they may have arrived
    QList<Unsent> unsent;
    QString problem; // that concerns them all

    QString summary() const; // "Sent 3 emails. 2 were not sent."
};
