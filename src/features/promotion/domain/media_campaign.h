#pragma once
// What the views of a tour's media show: the outlets of its campaign, and all that searches have found.
#include "features/promotion/domain/media_outlets.h"

struct CampaignFigures {
    int outlets = 0, contacted = 0, withEmail = 0;
    int ready = 0; // to be written to
    int toContact() const { return outlets - contacted; }
    int withoutEmail() const { return outlets - withEmail; }
    bool operator==(const CampaignFigures &) const = default;
};

MediaOutlets campaignOf(const Tour &tour); // those that the user has chosen
CampaignFigures figuresOf(const MediaOutlets &campaign);
MediaOutlets readyOutlets(const Tour &tour); // each once
QStringList unreachableOutlets(const Tour &tour); // "Radio Nord: a@nord.example, b@nord.example", which is no address

struct OutletsOfType {
    QString type;
    MediaOutlets outlets;
    bool operator==(const OutletsOfType &) const = default;
};
struct OutletGroup { // found around one venue or place
    QString source;
    bool isVenue = false;
    QList<OutletsOfType> types;
    qsizetype count() const;
    bool operator==(const OutletGroup &) const = default;
};

namespace CampaignFilter { // keys, beside "all"
inline const QString toContact = "to_contact", contacted = "contacted";
}
QList<OutletGroup> campaignGroups(const Tour &tour, const QString &filter, const QString &search);

// Of those that the tour has and the latest search found. Some are found around venues, some around other places.
QList<OutletGroup> discoveredGroups(const Tour &tour, const MediaOutlets &latest, bool isAroundVenues);

QString titleOf(const OutletGroup &group); // "Venue: Hall"
QString countOf(const OutletGroup &group); // "3 outlets"
QString pluralOf(const QString &type);     // "Newspapers"
