#include "features/mail/domain/booking_text.h"

#include "features/mail/domain/mail_template.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue_findings.h"

QStringList bookingVariables() {
    return {"Contact Name", "Venue Name", "Artist Name", "Show Date", "Start Date", "End Date", "Booking Agent Name"};
}

QString greeting(const std::optional<QString> &contactName, const QString &withoutName) {
    return isKnown(contactName) ? "Hi " + contactName->trimmed() : withoutName;
}

QString bookingText(const QString &text, const BookingInquiry &inquiry, const Tour &tour,
                    const DateFormat &dateFormat) {
    const DateFormat plain;
    const TemplateWords words{
        .variables =
            {
                {"Contact Name", isKnown(inquiry.contactName) ? *inquiry.contactName : "there"},
                {"Venue Name", inquiry.venueName},
                {"Artist Name", tour.artist},
                {"Show Date", inquiry.showDate ? dateFormat(*inquiry.showDate) : "a date that suits you"},
                {"Start Date", tour.startDate ? plain(*tour.startDate) : "the near future"},
                {"End Date", tour.endDate ? plain(*tour.endDate) : ""},
                {"Booking Agent Name", senderName(tour, tour.artist)},
            },
        .greeting = greeting(inquiry.contactName, inquiry.greetingWithoutName)};
    return filledTemplate(text, words);
}
