#include "features/venues/widgets/social_profiles.h"

#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

QList<SocialProfile> profilesOf(const Venue &venue) {
    QList<SocialProfile> profiles;
    const auto add = [&profiles](const QString &site, AppIcon icon, const std::optional<QString> &address) {
        if (isKnown(address)) profiles << SocialProfile{site, icon, *address};
    };
    add("Facebook", AppIcon::postToFriends, venue.facebookUrl);
    add("Instagram", AppIcon::camera, venue.instagramUrl);
    add("X (Twitter)", AppIcon::postShort, venue.xUrl);
    return profiles;
}
