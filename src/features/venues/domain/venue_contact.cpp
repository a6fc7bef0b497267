#include "features/venues/domain/venue_contact.h"

#include "features/shared/domain/link_address.h"
#include "features/tours/domain/venue_findings.h"

#include <QRegularExpression>

namespace {

QString known(const std::optional<QString> &text) { return isKnown(text) ? text->trimmed() : QString(); }

QString personOf(const Venue &venue) {
    if (!venue.hasValidEmail()) return {};
    const QString name = known(venue.contactFirstName);
    if (name.isEmpty()) return *venue.contactEmail;
    return (name + " " + known(venue.contactLastName)).trimmed() + " - " + *venue.contactEmail;
}

QString phoneOf(const Venue &venue) {
    static const QRegularExpression joined("^(\\+\\d{1,3})(\\d+)$"); // the country's code and the number
    return known(venue.contactPhone).replace(joined, "\\1 \\2");
}

AddressState addressStateOf(const Venue &venue) {
    if (venue.hasValidEmail())
        return venue.contactVerificationStatus == "Risky" ? AddressState::Risky : AddressState::Fine;
    return venue.contactVerificationStatus == "NotFound" ? AddressState::NotFound : AddressState::Fine;
}

} // namespace

VenueContact VenueContact::of(const Venue &venue) {
    static const QRegularExpression lineBreaks("\\s*\\n\\s*");
    const QString website = known(venue.website);
    return {.person = personOf(venue),
            .address = addressStateOf(venue),
            .phone = phoneOf(venue),
            .website = website.contains("bandsintown", Qt::CaseInsensitive) ? QString() : website, // a list of gigs
            .minimumAge = known(venue.minimumAge),
            .about = known(venue.about).replace(lineBreaks, " ")};
}

bool hasFailedContactLookup(const Venue &venue) {
    if (venue.hasValidEmail()) return false;
    static const QStringList states{"Error", "NotFound", "Not Found", "No email found"}; // by different lookups
    const bool isMarked =
        venue.contactEmail && !venue.contactEmail->trimmed().isEmpty() && !isKnown(venue.contactEmail);
    return isMarked || states.contains(venue.contactStatus.value_or(QString())) ||
           venue.contactVerificationStatus == "NotFound";
}

QUrl webPageAt(const QString &address) {
    const QString link = linkAddress(address);
    const QUrl url(link);
    const bool isPage =
        isSafeLink(link) && (url.scheme() == "http" || url.scheme() == "https") && !url.host().isEmpty();
    return isPage ? url : QUrl();
}
