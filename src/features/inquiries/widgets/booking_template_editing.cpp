#include "features/inquiries/widgets/booking_template_editing.h"

#include "features/mail/domain/booking_text.h"
#include "features/settings/domain/email_templates.h"
#include "features/settings/providers/settings_notifier.h"
#include "features/tours/presentation/tour_text.h"

namespace {

TourText textOfTour(Scope &scope) {
    return {.read = [&scope](const Tour &tour) { return bookingTemplate(tour, scope.read(settingsProvider).data); },
            .write = noteText(templateNoteTitle(EmailKind::Booking)).write};
}

} // namespace

BookingTemplateEditing::BookingTemplateEditing(Scope &scope, const QString &tourId, QObject *parent)
    : QObject(parent),
      scope(scope),
      body(new TextController({}, this)),
      keeper(new TourTextKeeper(scope, tourId, textOfTour(scope), *body)) {}

void BookingTemplateEditing::store() { keeper->store(); }

void BookingTemplateEditing::reset() {
    body->setText(defaultBookingTemplate(scope.read(settingsProvider).data));
    keeper->store();
}
