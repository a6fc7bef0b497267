#pragma once
// How a venue is reached and what it says of itself. What isn't known takes no room. It shows another state in place, so
// that a control keeps the focus.
#include "core/state/scope.h"
#include "features/venues/domain/venue_contact.h"
#include "features/venues/widgets/social_profiles.h"

#include <QWidget>

class Button;
class Pill;
class TextLabel;

class VenueContactView : public QWidget {
public:
    explicit VenueContactView(Scope &scope);
    void setVenue(const Venue &venue);

private:
    void showAddress(const VenueContact &contact);
    void showWebsite(const QString &website);
    void showSigns(const QString &age, const QList<SocialProfile> &pages);
    void openProfile(const QUrl &address);

    Scope &scope;
    QUrl page; // of the venue
    QString minimumAge;
    QList<SocialProfile> profiles;

    TextLabel *const about, *const person, *const phone, *const website;
    Pill *const risky, *const notFound;
    Button *const explain, *const link;
    QWidget *const mailRow, *const phoneRow, *const pageRow;
    QWidget *signs = nullptr;
};
