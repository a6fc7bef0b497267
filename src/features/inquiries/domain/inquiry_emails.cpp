#include "features/inquiries/domain/inquiry_emails.h"

#include "features/mail/domain/booking_text.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"
#include "features/tours/domain/venue_findings.h"

namespace {

QString subjectOf(const Tour &tour, const QString &venueName) {
    return "Booking Inquiry: " + tour.artist + " at " + venueName;
}

QString whoSigns(const Tour &tour) {
    for (const auto &name : {tour.tourManager, tour.bookingAgent})
        if (isKnown(name)) return *name;
    return "The team for " + tour.artist;
}

} // namespace

EmailDraft inquiryEmail(const Inquiry &inquiry, const Tour &tour, const InquiryTemplate &form) {
    const Venue &venue = *inquiry.venue;
    return {.recipient = venue.contactEmail.value_or(QString()),
            .subject = subjectOf(tour, venue.venueName),
            .body = bookingText(form.text,
                                {.contactName = venue.contactFirstName,
                                 .venueName = venue.venueName,
                                 .showDate = inquiry.day->date,
                                 .greetingWithoutName = form.greetingWithoutName},
                                tour, form.dateFormat)};
}

EmailDraft testInquiry(const TestRecipient &recipient, const DateTime &today, const Tour &tour,
                       const InquiryTemplate &form) {
    const QString venue = "Test Venue";
    return {.recipient = recipient.address.trimmed(),
            .subject = recipient.mark + subjectOf(tour, venue),
            .body = bookingText(form.text,
                                {.contactName = recipient.name,
                                 .venueName = venue,
                                 .showDate = today,
                                 .greetingWithoutName = form.greetingWithoutName},
                                tour, form.dateFormat)};
}

EmailDraft showConfirmation(const Inquiry &show, const Tour &tour, const DateFormat &dateFormat) {
    const QString date = dateFormat(show.day->date);
    const QStringList lines{greeting(show.venue->contactFirstName, "Hey there") + ",",
                            "",
                            "This is to formally confirm our booking for " + tour.artist + " at your venue on " + date +
                                ".",
                            "",
                            "Please let us know if you require anything further.",
                            "",
                            "Best regards,",
                            whoSigns(tour)};
    return {.recipient = show.venue->contactEmail.value_or(QString()),
            .subject = "Show Confirmation: " + tour.artist + " at " + show.venue->venueName + " on " + date,
            .body = "<p>" + lines.join('\n').toHtmlEscaped().replace('\n', "<br/>") + "</p>"};
}
