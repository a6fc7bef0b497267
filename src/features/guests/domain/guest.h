#pragma once
#include "core/values/date_time.h"
#include "core/values/json.h"
#include "shared/domain/guest_rights.h"

#include <QStringList>

// The rights of a guest on one tour. One that is unset follows the rights that the guest has elsewhere.
struct GuestTourPermissions : GuestRights<std::optional<bool>> {
    bool isReadOnly = false;
    JsonObject others; // rights of a newer version, which are not to be granted by forgetting them

    static GuestTourPermissions fromJson(const Json &map);
    JsonObject toJson() const; // unset ones as granted
    bool operator==(const GuestTourPermissions &) const = default;
};

// By tour id, in the order in which they were set.
class PermissionsByTour : public QList<std::pair<QString, GuestTourPermissions>> {
public:
    const GuestTourPermissions *find(const QString &tourId) const; // nullptr when there are none
    void set(const QString &tourId, const GuestTourPermissions &permissions);

    // The web service sends the map, and each entry in it, as such or as JSON text. Nothing when there is no filled
    // map; entries that cannot be read are left out.
    static std::optional<PermissionsByTour> read(const Json &json);
    JsonObject write() const;
    bool operator==(const PermissionsByTour &) const = default;
};

// A guest account as the guest list of its main account shows it.
struct Guest : GuestRights<bool> {
    qint64 id = 0;
    QString email;
    QString name = "Guest";
    QString status = "active";
    QStringList assignedTours;
    DateTime invitedAt = DateTime::now();
    std::optional<DateTime> acceptedAt;
    bool isReadOnly = false;
    PermissionsByTour tourPermissions;
    bool allowTourCreation = false; // for the main account
    bool allowArtistCreation = false;

    static Guest fromJson(const Json &map);
    JsonObject toJson() const;
    bool operator==(const Guest &) const = default;
};
