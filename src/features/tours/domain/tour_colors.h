#pragma once
// The colours by which users tell their tours apart, in the order in which they are offered.
#include <QStringView>

#include <array>

struct TourColor {
    QStringView key; // as in Tour::color
    quint32 argb;
};

inline constexpr std::array tourColors{
    TourColor{u"none", 0xFF374151},   TourColor{u"red", 0xFFEF4444},    TourColor{u"blue", 0xFF3B82F6},
    TourColor{u"green", 0xFF22C55E},  TourColor{u"yellow", 0xFFEAB308}, TourColor{u"purple", 0xFFA855F7},
    TourColor{u"orange", 0xFFF97316},
};

constexpr const TourColor *tourColor(QStringView key) { // none for a key of another version
    for (const TourColor &color : tourColors)
        if (color.key == key) return &color;
    return nullptr;
}
