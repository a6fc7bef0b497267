#include "features/mail/domain/booking_text.h"

#include "features/settings/domain/email_templates.h"
#include "features/shared/domain/delta_reader.h"
#include "features/shared/domain/delta_writer.h"
#include "features/shared/domain/template_variables.h"
#include "features/tours/domain/note_changes.h"
#include "features/tours/domain/tour.h"
#include "features/tours/domain/tour_note.h"
#include "features/tours/domain/venue_findings.h"

namespace {

QString firstFilled(const std::optional<QString> &first, const std::optional<QString> &second, const QString &last) {
    for (const auto &text : {first, second})
        if (text && !text->trimmed().isEmpty()) return *text;
    return last;
}

// What stands in a template, and what takes its place.
QHash<QString, QString> valuesFor(const BookingInquiry &inquiry, const Tour &tour, const DateFormat &dateFormat) {
    const DateFormat plain;
    return {
        {"Contact Name", isKnown(inquiry.contactName) ? *inquiry.contactName : "there"},
        {"Venue Name", inquiry.venueName},
        {"Artist Name", tour.artist},
        {"Show Date", inquiry.showDate ? dateFormat(*inquiry.showDate) : "a date that suits you"},
        {"Start Date", tour.startDate ? plain(*tour.startDate) : "the near future"},
        {"End Date", tour.endDate ? plain(*tour.endDate) : ""},
        {"Booking Agent Name", firstFilled(tour.bookingAgent, tour.tourManager, tour.artist)},
    };
}

} // namespace

QStringList bookingVariables() {
    return {"Contact Name", "Venue Name", "Artist Name", "Show Date", "Start Date", "End Date", "Booking Agent Name"};
}

QString defaultBookingTemplate(const std::optional<AppSettings> &settings) {
    return emailTemplate(EmailKind::Booking, !settings || settings->isArtistBooking, settings);
}

QString bookingTemplate(const Tour &tour, const std::optional<AppSettings> &settings) {
    const auto note = noteTitled(tour.notes, templateNoteTitle(EmailKind::Booking));
    // Older versions put the names into square brackets.
    const QString own = note ? QString(note->content).remove('[').remove(']') : QString();
    return own.isEmpty() ? defaultBookingTemplate(settings) : own;
}

QString greeting(const std::optional<QString> &contactName, const QString &withoutName) {
    return isKnown(contactName) ? "Hi " + contactName->trimmed() : withoutName;
}

QString bookingText(const QString &text, const BookingInquiry &inquiry, const Tour &tour,
                    const DateFormat &dateFormat) {
    static const TemplateVariables variables(bookingVariables());
    static const QString names = bookingVariables().join('|');
    static const QRegularExpression places("(Hi )(?:\\{\\{Contact Name\\}\\}|Contact Name)|\\{\\{(" + names +
                                           ")\\}\\}|(" + names + ')');
    const QString html = htmlOf(variables.withoutHighlights(readStored(text)));
    const auto values = valuesFor(inquiry, tour, dateFormat);
    QString filled;
    qsizetype end = 0;
    for (const auto &place : places.globalMatch(html)) {
        const QString value = place.hasCaptured(1) ? greeting(inquiry.contactName, inquiry.greetingWithoutName)
                                                   : values[place.captured(2) + place.captured(3)];
        filled += html.mid(end, place.capturedStart() - end) + value.toHtmlEscaped();
        end = place.capturedEnd();
    }
    return filled + html.mid(end);
}
