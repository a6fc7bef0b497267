#include "features/shows/domain/advance_request.h"

#include "core/http/web_address.h"
#include "features/inquiries/domain/inquiry_emails.h"
#include "features/mail/domain/booking_text.h"
#include "features/tours/domain/itinerary.h"
#include "features/tours/domain/venue.h"

QString advanceFormAddress(const QString &pattern, const QString &tourId, const QString &token) {
    return QString(pattern).replace("{tour}", segment(tourId)).replace("{token}", segment(token));
}

EmailDraft advanceRequest(const Inquiry &show, const Tour &tour, const QString &formAddress, const DateFormat &format) {
    const QString date = format(show.day->date);
    const QStringList lines{greeting(show.venue->contactFirstName, "Hey there") + ",",
                            "",
                            tour.artist + " will play at " + show.venue->venueName + " on " + date +
                                ". So that the day runs smoothly, please fill in its details here:",
                            "",
                            formAddress,
                            "",
                            "Best regards,",
                            whoSigns(tour)};
    const QString link = formAddress.toHtmlEscaped();
    return {.recipient = show.venue->contactEmail.value_or(QString()),
            .subject = "Show Details: " + tour.artist + " at " + show.venue->venueName + " on " + date,
            .body = "<p>" +
                    lines.join('\n')
                        .toHtmlEscaped()
                        .replace(link, "<a href=\"" + link + "\">" + link + "</a>")
                        .replace('\n', "<br/>") +
                    "</p>",
            .tourId = tour.id};
}
