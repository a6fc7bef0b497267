#pragma once
// The text of a booking inquiry. Every screen that writes one takes it from here:
//
//     const QString body = bookingText(bookingTemplate(*tour, settings),
//                                      {.contactName = venue->contactFirstName, .venueName = venue->venueName,
//                                       .showDate = day->date},
//                                      *tour, scope.read(dateFormatProvider));
#include "core/utils/date_format.h"
#include "features/settings/domain/app_settings.h"

struct Tour;

// What a template is filled in at: "Contact Name", "Venue Name" ...
QStringList bookingVariables();

QString defaultBookingTemplate(const std::optional<AppSettings> &settings); // the user's own, else the built-in one
// That of the tour, where it has one.
QString bookingTemplate(const Tour &tour, const std::optional<AppSettings> &settings);

struct BookingInquiry {
    std::optional<QString> contactName; // as the venue has it, which may be "Not provided"
    QString venueName;
    std::optional<DateTime> showDate = {};
    QString greetingWithoutName = "Hi there";
};

// HTML, whatever form the template has. What is filled in can't add markup to it.
QString bookingText(const QString &text, const BookingInquiry &inquiry, const Tour &tour, const DateFormat &dateFormat);

// "Hi Sam"
QString greeting(const std::optional<QString> &contactName, const QString &withoutName);
