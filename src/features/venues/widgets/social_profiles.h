#pragma once
#include "core/theme/icons.h"

struct Venue;

struct SocialProfile {
    QString site; // "Facebook"
    AppIcon icon;
    QString address; // as it was found
    bool operator==(const SocialProfile &) const = default;
};
QList<SocialProfile> profilesOf(const Venue &venue);
