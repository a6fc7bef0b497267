#pragma once
#include "core/values/json.h"
#include "shared/domain/guest_rights.h"

#include <QStringList>

// An account that lets guests work for it.
struct MainAccount {
    QString id;
    QString displayName;
    QString email;
    JsonObject permissions; // what it granted this guest, as the web service sends it
    QStringList tours;      // that it shares with him, whether it has said more about them or not

    // Whether a guest with these tours, and these rights of its own, has anything to do there.
    bool hasActiveAccess(const QStringList &tourIds, bool artistCreation, bool tourCreation) const;

    static MainAccount fromMap(const Json &map);
    JsonObject toMap() const; // for the stored session
    bool operator==(const MainAccount &) const = default;
};

// The signed-in user. The rights limit only guests; everybody else has them all.
struct AppUser : GuestRights<bool> {
    QString id;
    QString token; // of the session
    QString email;
    QString displayName;
    QStringList roles;
    bool allowTourCreation = false; // for a main account
    bool allowArtistCreation = false;
    bool isReadOnly = false;   // see isReadOnlyForTour()
    QStringList assignedTours; // ids of the tours on which a guest works
    std::optional<QString> mainUserId;
    QList<MainAccount> mainAccounts; // for which a guest may work

    bool isGuest() const { return roles.contains(u"velquarin_guest"); }
    MainAccount mainAccount(const std::optional<QString> &id) const; // an empty one when he doesn't work for it

    static AppUser fromMap(const Json &map, const QString &token);
    // Puts together what several answers say of him. Those about a guest have some of it in members of their own.
    static void merge(JsonObject &fields, const Json &answer);
    static void mergeGuestData(JsonObject &fields, const Json &answer);
    bool operator==(const AppUser &) const = default;

    // A right as the web service sends it: a flag, a number or text.
    static bool boolFromDynamic(const Json &value, bool defaultValue = true);
};
