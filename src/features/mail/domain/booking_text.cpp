#include "features/mail/domain/booking_text.h"

#include "core/utils/formatters.h"
#include "features/mail/domain/mail_template.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/venue_findings.h"

QStringList bookingVariables() {
    return {"Contact Name", "Venue Name", "Artist Name", "Show Date", "Start Date", "End Date", "Booking Agent Name"};
}

QString greeting(const std::optional<QString> &contactName, const QString &withoutName) {
    const QString name = personIn(contactName);
    return name.isEmpty() ? withoutName : "Hi " + name;
}

QString bookingText(const QString &text, const BookingInquiry &inquiry, const Tour &tour,
                    const DateFormat &dateFormat) {
    TemplateWords words{.variables = tourVariables(tour),
                        .greeting = greeting(inquiry.contactName, inquiry.greetingWithoutName)};
    const QString name = personIn(inquiry.contactName);
    QStringList nights;
    for (const DateTime &night : inquiry.showDates) nights << dateFormat(night);
    words.variables.insert({{"Contact Name", name.isEmpty() ? "there" : name},
                            {"Venue Name", inquiry.venueName},
                            {"Show Date", nights.isEmpty() ? "a date that suits you" : inOneLine(nights)}});
    return filledTemplate(text, words);
}
