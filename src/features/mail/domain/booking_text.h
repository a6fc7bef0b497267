#pragma once
// The text of a booking inquiry. Every screen that writes one takes it from here:
//
//     const QString body = bookingText(mailTemplate(EmailKind::Booking, *tour, settings),
//                                      {.contactName = venue->contactFirstName, .venueName = venue->venueName,
//                                       .showDates = {day->date}},
//                                      *tour, scope.read(dateFormatProvider));
#include "core/utils/date_format.h"

struct Tour;

// What a template is filled in at: "Contact Name", "Venue Name" ...
QStringList bookingVariables();

struct BookingInquiry {
    std::optional<QString> contactName; // as the venue has it, which may be "Not provided"
    QString venueName;
    QList<DateTime> showDates = {};
    QString greetingWithoutName = "Hi there";
};
QString bookingText(const QString &text, const BookingInquiry &inquiry, const Tour &tour, const DateFormat &dateFormat);

// "Hi Sam"
QString greeting(const std::optional<QString> &contactName, const QString &withoutName);
