#include "features/tours/domain/former_emails.h"

#include "core/values/fields.h"

namespace {

const QString memberName = "formerEmails"; // of the venue

} // namespace

QStringList formerEmails(const Venue &venue) { return as::anyListOf<as::text>(venue.others[memberName]); }

Venue withFormerEmail(Venue venue, const Venue &before) {
    if (!before.hasValidEmail() || venue.contactEmail == before.contactEmail) return venue;
    QStringList former = formerEmails(venue);
    if (!former.contains(*before.contactEmail)) former << *before.contactEmail;
    venue.others.set(memberName, former);
    return venue;
}
