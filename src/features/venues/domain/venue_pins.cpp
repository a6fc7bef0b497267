#include "features/venues/domain/venue_pins.h"

#include "features/venues/domain/venue_facts.h"

namespace {

constexpr QColor unmentioned(0x9E, 0x9E, 0x9E);
constexpr qint64 mostMentions = 10'000; // more make no difference
constexpr float paleLightness = 0.9F, paleSaturation = 0.5F;

QColor shadeOf(const QColor &fullColor, float strength) {
    if (strength >= 1) return fullColor;
    float hue = 0, saturation = 0, lightness = 0, alpha = 0;
    fullColor.getHslF(&hue, &saturation, &lightness, &alpha);
    return QColor::fromHslF(hue, std::lerp(paleSaturation, saturation, strength),
                            std::lerp(paleLightness, lightness, strength), alpha)
        .toRgb();
}

} // namespace

QList<MapPin> pinsOf(const QList<Shared<Venue>> &venues, const QSet<QString> &savedKeys, const QColor &fullColor) {
    QList<MapPin> pins;
    qint64 largest = 1;
    for (const auto &venue : venues) {
        pins << MapPin{.at = placeOf(*venue), .color = fullColor};
        if (pins.last().at) largest = std::clamp(venue->mentionCount, largest, mostMentions);
    }
    for (qsizetype i = 0; i < venues.size(); ++i) {
        const qint64 mentions = venues[i]->mentionCount;
        if (!pins[i].at || savedKeys.contains(venues[i]->key())) continue;
        if (mentions < 1)
            pins[i].color = unmentioned;
        else if (largest > 1)
            pins[i].color = shadeOf(fullColor, float(mentions - 1) / float(largest - 1));
    }
    return pins;
}
