#pragma once
#include "core/values/json.h"

// An outlet of a tour is found by its name and type.
struct MediaOutlet {
    QString name;
    QString type;
    QString description;
    QString location;
    QString searchSource; // the place it was searched for
    std::optional<QString> contactFirstName;
    std::optional<QString> contactLastName;
    std::optional<QString> email;
    std::optional<QString> contactStatus; // "contacted" after a press e-mail
    bool savedToCampaign = true;          // false: a search found it, the user has not chosen it
    JsonObject others;

    bool hasValidEmail() const;

    static MediaOutlet fromMap(const Json &map);
    JsonObject toMap() const;
    bool operator==(const MediaOutlet &) const = default;
};
