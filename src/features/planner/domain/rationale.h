#pragma once
#include <QString>

// Why an itinerary is as it is. Of a long text the first two paragraphs are shown until the user wants more.
struct Rationale {
    QString text;
    bool isLong = false; // there is more to show, or to hide again
    bool operator==(const Rationale &) const = default;
};
Rationale shownRationale(const QString &text, bool isExpanded);
