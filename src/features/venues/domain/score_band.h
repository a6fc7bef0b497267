#pragma once
// The colours of a venue's score, which runs from 0 to 100.
#include <QRgb>

struct ScoreBand {
    QRgb lighter, deeper;
    bool operator==(const ScoreBand &) const = default;
};

constexpr ScoreBand bandOf(double score) {
    if (score >= 80) return {0xFF34D399, 0xFF059669}; // green
    if (score >= 60) return {0xFF60A5FA, 0xFF3730A3}; // blue to indigo
    if (score >= 40) return {0xFFFBBF24, 0xFFEA580C}; // amber to orange
    return {0xFFF87171, 0xFFB91C1C};                  // red
}
