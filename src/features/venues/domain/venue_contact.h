#pragma once
// What people are told about how to reach a venue. Markers such as "Not provided" are nothing.
#include "features/tours/domain/venue.h"

#include <QUrl>

enum class AddressState { Fine, Risky, NotFound };

struct VenueContact {
    QString person; // "Sam Lee - sam@hall.example"
    AddressState address = AddressState::Fine;
    QString phone, website, minimumAge, about;
    static VenueContact of(const Venue &venue);
};

bool hasFailedContactLookup(const Venue &venue); // it failed, or found no address

// The web page at an address as people write it: "hall.example". Invalid for anything but a web page.
QUrl webPageAt(const QString &address);
